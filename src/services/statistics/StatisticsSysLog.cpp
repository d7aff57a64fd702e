// The hub's other half: capturing the log, and uploading it line by line.
#include "services/statistics/Statistics.h"

#include "core/platform/CurrentBundle.h"
#include "core/platform/NativeTools.h"
#include "engine/system/Device.h"
#include "engine/system/Log.h"
#include "engine/web/WebRequest.h"
#include "online/network/ServerAddresses.h"

namespace {

constexpr size_t mostCachedLines = 255;
constexpr int uploadAttempts = 5;
// A server that hangs holds each line up for minutes, while new ones keep coming.
constexpr int mostWaitingUploads = 1000;

bool captureBegun = false, uploadIsSpeaking = false;
// Lines that wait for the upload address; none once they are sent, or nobody wants them.
std::optional<std::deque<std::string>> cachedLines{std::in_place};

// What an upload logs would be uploaded, and fail, and log, without end.
template <class Function> void Uncaptured(Function&& function) {
    // The earlier value is put back, not false, so that a nested call doesn't end the silence of
    // the outer one.
    const bool before = std::exchange(uploadIsSpeaking, true);
    Guarded(nullptr, function);
    uploadIsSpeaking = before;
}

WebForm SysLogForm() {
    WebForm form;
    form.AddField("imei", NativeTools::IMEI());
    form.AddField("udid", Device::Current().Id());
    form.AddField("bundle", CurrentBundle::Identifier());
    form.AddField("platform", ToText(CurrentBundle::Platform()));
    form.AddField("version", CurrentBundle::Version());
    form.AddField("revision", CurrentBundle::Revision());
    return form;
}

// None when it can't even begin.
std::optional<WebRequest> PostLogLine(const std::string& address, const std::string& line) {
    std::optional<WebRequest> request;
    Uncaptured([&] {
        WebForm form = SysLogForm();
        form.AddField("data", line);
        request = WebRequest::Post(address, form);
    });
    return request;
}

}

// The flag is never set back, so enabling the hub again doesn't add the listener that
// UnSubscribeSysLog has removed.
void Statistics::SubscribeHandle() {
    if (!std::exchange(captureBegun, true)) Log::OnLine.Add<&HandleLog>();
}

void Statistics::OnEnable() {
    SubscribeHandle();
    StartRoutine(addressRequest, GetHandleAddress());
}

void Statistics::OnDisable() {
    // Otherwise an answer that arrives later would set sysUrl again.
    addressRequest.Stop();
    UnSubscribeSysLog();
}

void Statistics::UnSubscribeSysLog() {
    Log::OnLine.Remove<&HandleLog>();
    // Resetting the optional, where clearing the deque would not, also stops further caching and
    // ends the loop in CacheSend. The empty address below ends the retries in SendData.
    cachedLines.reset();
    sysUrl.clear();
}

void Statistics::HandleLog(const LogLine& line) {
    if (uploadIsSpeaking) return;
    // A lambda, so that a line which is neither uploaded nor cached costs no formatting.
    auto text = [&] {
        return Format("level: {0}\r\nMessage: {1}\r\nTrace: {2}\r\n", line.type, line.message, line.trace);
    };
    // Until the address is known the first 255 lines are cached and later ones dropped. From then
    // on lines are uploaded directly, even while CacheSend is still working through the older
    // ones.
    if (IsFirstWaveLog()) instance->UploadSysLog(text());
    else if (cachedLines && cachedLines->size() < mostCachedLines) cachedLines->push_back(text());
}

Routine Statistics::GetHandleAddress() {
    co_await NextFrame();
    const std::string service = ServerAddresses::Resolve(WebService::SystemLog, "/syslog/index.php");
    if (service.empty()) co_return UnSubscribeSysLog();

    WebRequest answer = co_await WebRequest::Post(service, SysLogForm());
    // The answer's text is itself the upload address. Anything that doesn't begin with "http" ends
    // the capture, just as a failed request does.
    if (answer.Failed() || !answer.Text().starts_with("http")) co_return UnSubscribeSysLog();
    sysUrl = Trim(answer.Text());
    StartRoutine(CacheSend());
}

Routine Statistics::CacheSend() {
    co_await NextFrame();
    // The optional is tested on each turn, because UnSubscribeSysLog can reset it during the
    // pause.
    while (cachedLines && !cachedLines->empty()) {
        UploadSysLog(std::move(cachedLines->front()));
        cachedLines->pop_front();
        co_await Seconds(0.1);
    }
    cachedLines.reset();
}

void Statistics::UploadSysLog(std::string line) {
    // The limit counts the uploads that have not yet passed the gate; beyond it new lines are
    // dropped.
    if (!line.empty() && !sysUrl.empty() && waitingUploads < mostWaitingUploads) SendData(this, std::move(line));
}

Task<> Statistics::SendData(Ref<Statistics> hub, std::string line) {
    ++hub->waitingUploads;
    // The permit is held through all attempts and the pauses between them, so a line that keeps
    // failing delays those behind it.
    TaskGate::Permit permit = co_await hub->uploadGate.Enter();
    // The hub can be gone after any wait, so the reference is tested here and again before each
    // attempt.
    if (hub) --hub->waitingUploads;

    for (int attempt = 1; attempt <= uploadAttempts && hub && !hub->sysUrl.empty(); ++attempt) {
        std::optional<WebRequest> request = PostLogLine(hub->sysUrl, line);
        // A request that can't begin is not tried again; one that fails is, after a second, up to
        // five attempts in all.
        if (!request) break;
        co_await *request;
        if (!request->Failed()) break;
        if (attempt == uploadAttempts)
            Uncaptured([&] { Log::Warning("A line of the log was not uploaded: " + request->Error()); });
        co_await Milliseconds(1000);
    }
    co_await Milliseconds(10);
}
