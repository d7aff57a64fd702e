#pragma once

#include "online/network/StandInServer.h"

// The stand-in server for one test, with a state of its own: a member of any fixture, beside whatever base that has.
// Every service points at it. RunUntil waits for its answers; Frames(1, 30) is half a minute without one.
// Wherever a path is given, all paths that begin so are meant.
class TestServer {
public:
    struct File {
        std::string filename, type, bytes;
    };
    struct Request {
        std::string method, path, type;
        JsonObject query, fields;  // texts, in the order in which they were sent
        NameMap<File> files;
        // What its service answered; 0 and nothing where the test had its way.
        int status = 0;
        std::string answer;
    };

    std::string Address(std::string_view path = "") const { return server->Address() + std::string(path); }
    // What it has received since it was last asked, the oldest first.
    std::vector<Request> Take(std::string_view path = "");

    // The next requests meet these in place of their service, in the order of the calls.
    void Answer(int status, std::string_view body, int times = 1, std::string_view path = "");
    void Fail(int times = 1, std::string_view path = "") { Answer(500, "Out of order", times, path); }
    void AnswerGarbage(int times = 1, std::string_view path = "") { Answer(200, "<html>\xFF{\"", times, path); }
    void Redirect(std::string_view to, std::string_view path = "", int status = 302);
    // The connection ends behind that much of a longer body.
    void BreakOff(std::string_view body, std::string_view path = "");
    void Hang(int times = 1, std::string_view path = "") { Script("hang", times, path); }
    // An answer that comes byte by byte and never ends.
    void Drip(std::string_view path = "") { Script("drip", 1, path); }
    void Drop(int times = 1, std::string_view path = "") { Script("drop", times, path); }
    // Forgets those that are left.
    void Behave() { server->Tell({{"do", "behave"}}); }
    // How many requests hang, and have not been given up.
    int Hanging() { return server->Tell({{"do", "hanging"}}).As<int>().value(); }

    // To the method "tell" of tools/server/services/SERVICE.py.
    JsonValue Tell(std::string_view service, const JsonObject& order = {});
    void Kill() { server->Kill(); }
    // With the state that it had, on another port.
    void Restart() { server.emplace(folder.GetPath()); }

private:
    void Script(std::string_view how, int times, std::string_view path, JsonObject more = {});

    Disk::TemporaryFolder folder;
    std::optional<StandInServer> server{std::in_place, folder.GetPath()};
};
