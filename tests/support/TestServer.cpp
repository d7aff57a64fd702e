#include "support/TestServer.h"

#include "state/profile/Base64.h"

std::vector<TestServer::Request> TestServer::Take(std::string_view path) {
    std::vector<Request> requests;
    JsonArray taken = server->Tell({{"do", "take"}, {"path", path}}).AsArray();
    for (const JsonValue& value : taken) {
        JsonObject told = value.AsObject();
        Request request{told.Get("method", ""), told.Get("path", ""), told.Get("type", ""), told.GetObject("query"),
                        told.GetObject("fields")};
        request.status = told.Get("status", 0);
        // Throws if the text isn't Base64, as the files below do.
        request.answer = Base64::Decode(told.Get("answer", "")).value();
        for (const auto& [name, file] : told.GetObject("files"))
            request.files[name] = {std::string(file["filename"].AsText()), std::string(file["type"].AsText()),
                                   Base64::Decode(file["bytes"].AsText()).value()};
        requests.push_back(std::move(request));
    }
    return requests;
}

void TestServer::Answer(int status, std::string_view body, int times, std::string_view path) {
    Script("answer", times, path, {{"status", status}, {"body", Base64::Encode(body)}});
}

void TestServer::Redirect(std::string_view to, std::string_view path, int status) {
    Script("answer", 1, path, {{"status", status}, {"body", ""}, {"headers", JsonObject{{"Location", to}}}});
}

void TestServer::BreakOff(std::string_view body, std::string_view path) {
    // Promises 1000 bytes more than are sent: a body of 20 announces 1020, so the client can
    // notice that the rest is missing.
    const JsonObject headers{{"Content-Length", ToText(body.size() + 1000)}};
    Script("answer", 1, path, {{"status", 200}, {"body", Base64::Encode(body)}, {"headers", headers}});
}

void TestServer::Script(std::string_view how, int times, std::string_view path, JsonObject more) {
    // These four are set last and replace members of the same names in the caller's object.
    more.Set("do", "script");
    more.Set("how", how);
    more.Set("times", times);
    more.Set("path", path);
    server->Tell(more);
}

JsonValue TestServer::Tell(std::string_view service, const JsonObject& order) {
    // The order stays an object of its own, so its keys can't clash with "do" and "service".
    return server->Tell({{"do", "tell"}, {"service", service}, {"order", order}});
}
