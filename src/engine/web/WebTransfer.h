/*
 * Holds the state of one exchange: WebRequest reads the public fields, while libcurl's callbacks
 * fill the private ones until End hands over the result.
 */
#pragma once

#include <curl/curl.h>

namespace Engine {

class WebForm;

// libcurl's side of a WebRequest; nobody else uses it.
class WebTransfer {
public:
    // Without a form it is a GET.
    WebTransfer(std::string address, const WebForm* form, double timeOut);
    // The open list and libcurl's callbacks hold this object's address, so it can't be copied.
    WebTransfer(const WebTransfer&) = delete;
    ~WebTransfer() { Close(); }

    static void PollAll();
    static void AwaitAll();

    const std::string address;
    std::string body, error;
    int status = 0;
    bool done = false;

private:
    template <class T, auto Free> using Handle = std::unique_ptr<T, std::integral_constant<decltype(Free), Free>>;

    static bool IsAnyRunning();
    static void Receive(float longestWait);
    void Begin(const WebForm* form);
    void SetForm(const WebForm& form);
    void Watch(double seconds);
    void End(std::string_view failure);
    void Close();

    static size_t OnBytes(char* bytes, size_t, size_t count, void* transfer);
    static int BeforeEachHop(void* transfer, char*, char*, int, int);

    // libcurl doesn't copy the list, so it has to outlive curl, which Close frees first.
    Handle<curl_slist, &curl_slist_free_all> headers;
    Handle<curl_mime, &curl_mime_free> parts;
    Handle<CURL, &curl_easy_cleanup> curl;  // none when the address was refused
    std::string arrived;
    double timeOut, lasted = 0, silence = 0;
    // Bytes sent and received as of the last Watch; an unchanged sum counts as silence.
    int64_t moved = 0;
};

}
