#pragma once

#include "engine/draw/Bitmap.h"
#include "engine/object/Task.h"
#include "engine/web/WebForm.h"

namespace Engine {

class WebTransfer;

// One exchange with a server: WebRequest answer = co_await WebRequest::Get(address); or poll IsDone.
// It starts at once and ends in a later frame, never with an exception. This is a shared handle: when the last one
// is dropped, the request is cancelled.
// Only https is spoken, with certificates checked, and plain http with this machine; redirects obey the same,
// and none takes a form to another server.
class WebRequest {
public:
    // These and the time-outs are frame time, unscaled: nothing is sent or read while no frames run.
    static constexpr double LongestSilence = 30, LongestWait = 120;
    static constexpr size_t MaxBytes = 64 << 20;

    // A time-out is for the whole request, in seconds. Without one it ends after a long silence, or the longest wait:
    // an answer may come drop by drop.
    static WebRequest Get(std::string address, double timeOut = 0);
    static WebRequest Post(std::string address, const WebForm& form, double timeOut = 0);

    bool IsDone() const;
    // 0 when no answer came.
    int Status() const;
    bool IsHttpError() const { return Status() >= 400; }
    // No whole answer came; then there is no body either.
    bool IsNetworkError() const;
    bool Failed() const { return IsHttpError() || IsNetworkError(); }
    // Empty unless it failed. It holds nothing of the address.
    std::string Error() const;

    const std::string& Bytes() const;
    // The bytes without a byte order mark.
    std::string_view Text() const;
    std::optional<Bitmap> Picture() const;

    // Without its query, which may hold a token: fit for the log.
    std::string Address() const;

    struct Awaiter;
    Awaiter operator co_await() const;

    // The frame calls it. On a manual clock it lingers a moment for open requests, or time would outrun the network.
    static void PollAll();
    // Until each open request has its answer. Called before every frame, it makes a run with a server repeat.
    static void AwaitAll();

private:
    explicit WebRequest(std::shared_ptr<WebTransfer> transfer) : transfer(std::move(transfer)) {}
    std::shared_ptr<WebTransfer> transfer;
};

struct WebRequest::Awaiter : When {
    WebRequest request;
    WebRequest await_resume() const { return request; }
};

}
