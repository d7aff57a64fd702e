/*
 * Puts a shared handle over a WebTransfer: all copies read the same result, and the last one to go
 * destroys the transfer. PollAll and AwaitAll bring open requests to their end.
 */
#include "engine/web/WebRequest.h"

#include "engine/system/Strings.h"
#include "engine/web/WebTransfer.h"

namespace Engine {

WebRequest WebRequest::Get(std::string address, double timeOut) {
    return WebRequest(std::make_shared<WebTransfer>(std::move(address), nullptr, timeOut));
}

WebRequest WebRequest::Post(std::string address, const WebForm& form, double timeOut) {
    return WebRequest(std::make_shared<WebTransfer>(std::move(address), &form, timeOut));
}

bool WebRequest::IsDone() const { return transfer->done; }
int WebRequest::Status() const { return transfer->status; }
bool WebRequest::IsNetworkError() const { return !transfer->error.empty(); }
const std::string& WebRequest::Bytes() const { return transfer->body; }
std::optional<Bitmap> WebRequest::Picture() const { return Bitmap::Decode(Bytes()); }

std::string WebRequest::Error() const {
    // The network error goes first, since a time-out after the headers may leave a status of 200
    // beside it.
    return IsNetworkError() ? transfer->error : IsHttpError() ? Format("HTTP error {0}", Status()) : "";
}

std::string_view WebRequest::Text() const {
    constexpr std::string_view mark = "\xEF\xBB\xBF";
    // A view into the body, valid only while some handle keeps the transfer.
    return std::string_view(Bytes()).substr(Bytes().starts_with(mark) ? mark.size() : 0);
}

std::string WebRequest::Address() const { return transfer->address.substr(0, transfer->address.find_first_of("?#")); }

WebRequest::Awaiter WebRequest::operator co_await() const {
    // The condition holds a handle of its own, so dropping the caller's doesn't cancel an awaited
    // request.
    return {When([request = *this] { return request.IsDone(); }), *this};
}

void WebRequest::PollAll() { WebTransfer::PollAll(); }
void WebRequest::AwaitAll() { WebTransfer::AwaitAll(); }

}
