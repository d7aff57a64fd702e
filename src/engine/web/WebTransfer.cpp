/*
 * Drives all requests through one libcurl multi handle, from the calls that the frame makes. The
 * constructor checks the address and starts the request; a refused one stays without a handle and
 * fails at its first Watch. PollAll first receives, which ends what libcurl reports as finished,
 * then lets Watch end the silent and the overdue. Both ways lead through End, which fills the
 * public fields, and Close, which takes the transfer off the list.
 */
#include "engine/web/WebTransfer.h"

#include "engine/system/Clock.h"
#include "engine/system/Strings.h"
#include "engine/web/WebRequest.h"

#include <arpa/inet.h>

namespace Engine {

namespace {

// Both are never destroyed: a static variable may hold a request to the very end.
std::vector<WebTransfer*>& OpenTransfers() {
    static auto* transfers = new std::vector<WebTransfer*>;
    return *transfers;
}

// Made for the first request, since it opens sockets of its own.
CURLM* Multi() {
    static CURLM* multi = (curl_global_init(CURL_GLOBAL_DEFAULT), curl_multi_init());
    return multi;
}

// Empty for an address that doesn't parse.
std::string PartOf(const char* address, CURLUPart part, unsigned flags = 0) {
    CURLU* url = curl_url();
    char* found = nullptr;
    if (curl_url_set(url, CURLUPART_URL, address, 0) == CURLUE_OK) curl_url_get(url, part, &found, flags);
    std::string text = found ? found : "";
    curl_free(found);
    curl_url_cleanup(url);
    return text;
}

bool IsSecure(const char* address) { return PartOf(address, CURLUPART_SCHEME) == "https"; }

bool IsLoopback(const char* address) {
    std::string host = PartOf(address, CURLUPART_HOST);
    // Shifting by 24 bits leaves the first of the four numbers, so the whole block that begins
    // with 127 counts. A name that merely starts with 127 doesn't parse as a number.
    if (in_addr number; inet_pton(AF_INET, host.c_str(), &number) == 1)
        return ntohl(number.s_addr) >> 24 == IN_LOOPBACKNET;
    return host == "[::1]" || EqualIgnoringCase(host, "localhost");
}

bool IsAllowed(const char* address) {
    return IsSecure(address) || (PartOf(address, CURLUPART_SCHEME) == "http" && IsLoopback(address));
}

bool IsSameServer(const char* address, const char* other) {
    return std::ranges::all_of(std::array{CURLUPART_SCHEME, CURLUPART_HOST, CURLUPART_PORT}, [=](CURLUPart part) {
        // With default ports filled in, https without a port equals https with port 443.
        return EqualIgnoringCase(PartOf(address, part, CURLU_DEFAULT_PORT), PartOf(other, part, CURLU_DEFAULT_PORT));
    });
}

// Value must be exactly the type libcurl writes for this info, such as long for the response code.
template <class Value> Value Info(CURL* curl, CURLINFO what) {
    Value value{};
    curl_easy_getinfo(curl, what, &value);
    return value;
}

}

WebTransfer::WebTransfer(std::string to, const WebForm* form, double timeOut)
    : address(std::move(to)), timeOut(timeOut) {
    // libcurl reads the address as a C string, so one with a zero byte inside would be cut short
    // there; it is refused instead.
    if (address.find('\0') == address.npos && IsAllowed(address.c_str())) Begin(form);
    // Listed last: if Begin throws, no destructor runs, and the list would keep a dangling
    // pointer.
    OpenTransfers().push_back(this);
}

void WebTransfer::Begin(const WebForm* form) {
    CURLM* multi = Multi();
    curl.reset(curl_easy_init());
    if (!multi || !curl) throw std::bad_alloc();
    CURL* easy = curl.get();
    curl_easy_setopt(easy, CURLOPT_URL, address.c_str());
    // The list holds for redirects too: what began with https can't drop to http, while http may
    // move up to https.
    curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, IsSecure(address.c_str()) ? "https" : "http,https");
    curl_easy_setopt(easy, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(easy, CURLOPT_MAXREDIRS, 8L);
    curl_easy_setopt(easy, CURLOPT_PREREQFUNCTION, &BeforeEachHop);
    curl_easy_setopt(easy, CURLOPT_PREREQDATA, this);
    curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, &OnBytes);
    curl_easy_setopt(easy, CURLOPT_WRITEDATA, this);
    curl_easy_setopt(easy, CURLOPT_PRIVATE, this);
    curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(easy, CURLOPT_QUICK_EXIT, 1L);  // cancelling doesn't wait for a name to be resolved
    if (IsLoopback(address.c_str())) curl_easy_setopt(easy, CURLOPT_PROXY, "");
    if (form) SetForm(*form);

    curl_multi_add_handle(multi, easy);
    int running;
    curl_multi_perform(multi, &running);
}

void WebTransfer::SetForm(const WebForm& form) {
    // Or a large form would first wait for a go-ahead that many servers never send.
    headers.reset(curl_slist_append(nullptr, "Expect:"));
    curl_easy_setopt(curl.get(), CURLOPT_HTTPHEADER, headers.get());

    if (!form.HasFile()) {
        std::string text;
        for (const WebForm::Field& field : form.Fields())
            text += (text.empty() ? "" : "&") + WebForm::Escape(field.name) + '=' + WebForm::Escape(field.value);
        // Copied by libcurl, since text ends with this block. Fields a=1 and b="x y" become
        // a=1&b=x%20y.
        curl_easy_setopt(curl.get(), CURLOPT_COPYPOSTFIELDS, text.c_str());
        return;
    }
    parts.reset(curl_mime_init(curl.get()));
    for (const WebForm::Field& field : form.Fields()) {
        curl_mimepart* part = curl_mime_addpart(parts.get());
        curl_mime_name(part, field.name.c_str());
        curl_mime_data(part, field.value.data(), field.value.size());
        if (!field.isFile) continue;
        curl_mime_filename(part, (field.name + ".dat").c_str());
        curl_mime_type(part, "application/octet-stream");
    }
    curl_easy_setopt(curl.get(), CURLOPT_MIMEPOST, parts.get());
}

size_t WebTransfer::OnBytes(char* bytes, size_t, size_t count, void* transfer) {
    std::string& arrived = static_cast<WebTransfer*>(transfer)->arrived;
    // Checked before appending, so arrived never grows past MaxBytes. The error code makes libcurl
    // end the transfer, and Receive then reports it as failed.
    if (arrived.size() + count > WebRequest::MaxBytes) return CURL_WRITEFUNC_ERROR;
    arrived.append(bytes, count);
    return count;
}

int WebTransfer::BeforeEachHop(void* transfer, char*, char*, int, int) {
    const auto& self = *static_cast<WebTransfer*>(transfer);
    const char* address = Info<char*>(self.curl.get(), CURLINFO_EFFECTIVE_URL);
    // Some redirects send the form again, and it may hold a token.
    const bool hasForm = std::string_view(Info<char*>(self.curl.get(), CURLINFO_EFFECTIVE_METHOD)) == "POST";
    // Judged by the hop about to be sent: a 307 that would repeat a POST on another server is
    // aborted, while a GET may go there.
    const bool isAllowed = IsAllowed(address) && (!hasForm || IsSameServer(address, self.address.c_str()));
    return isAllowed ? CURL_PREREQFUNC_OK : CURL_PREREQFUNC_ABORT;
}

bool WebTransfer::IsAnyRunning() {
    return std::ranges::any_of(OpenTransfers(), [](WebTransfer* transfer) { return bool(transfer->curl); });
}

void WebTransfer::Receive(float longestWait) {
    int count;
    if (longestWait > 0) curl_multi_poll(Multi(), nullptr, 0, int(longestWait * 1000), nullptr);
    curl_multi_perform(Multi(), &count);
    while (CURLMsg* message = curl_multi_info_read(Multi(), &count)) {
        // Read before End, which removes the handle from the multi handle and thereby invalidates
        // the message.
        CURLcode result = message->data.result;
        Info<WebTransfer*>(message->easy_handle, CURLINFO_PRIVATE)->End(result ? curl_easy_strerror(result) : "");
    }
}

// Watch isn't called here, so no time-out counts and libcurl alone ends the transfers. Refused
// ones have no handle and are left to PollAll.
void WebTransfer::AwaitAll() {
    while (IsAnyRunning()) Receive(0.001f);
}

void WebTransfer::PollAll() {
    constexpr float longestLinger = 0.02f;
    std::vector<WebTransfer*>& open = OpenTransfers();
    if (IsAnyRunning()) Receive(Clock::IsManual() ? std::min(Clock::UnscaledDelta(), longestLinger) : 0);
    // Backwards, since one that ends leaves the list.
    for (size_t i = open.size(); i-- > 0;) open[i]->Watch(Clock::UnscaledDelta());
}

void WebTransfer::Watch(double seconds) {
    // Only here, not in the constructor, so that even a refused request isn't done yet when Get
    // returns.
    if (!curl) return End("The address is neither https nor http on this machine");
    int64_t total = Info<curl_off_t>(curl.get(), CURLINFO_SIZE_UPLOAD_T) +
                    Info<long>(curl.get(), CURLINFO_HEADER_SIZE) + std::ssize(arrived);
    silence = std::exchange(moved, total) == total ? silence + seconds : 0;
    lasted += seconds;
    // A given timeOut replaces both limits. Without one, an answer that moves a byte every 20
    // seconds stays below the 30 of silence but ends at 120.
    if (timeOut > 0 ? lasted >= timeOut : silence >= WebRequest::LongestSilence || lasted >= WebRequest::LongestWait)
        End("The request timed out");
}

void WebTransfer::End(std::string_view failure) {
    if (curl) status = int(Info<long>(curl.get(), CURLINFO_RESPONSE_CODE));
    error = failure;
    // Only a whole answer reaches body. A 404 is one: it keeps its page and an empty error, and
    // status tells of the failure.
    if (error.empty()) body = std::move(arrived);
    arrived = {};
    done = true;
    Close();
}

void WebTransfer::Close() {
    std::erase(OpenTransfers(), this);
    // The handle leaves the multi handle before it is freed, and the parts go after the handle
    // that reads them. A second call finds nothing left.
    if (curl) curl_multi_remove_handle(Multi(), curl.get());
    curl.reset();
    parts.reset();
}

}
