#pragma once

#include "engine/object/Task.h"
#include "support/PlayerTest.h"
#include "support/TestServer.h"

// A player and the stand-in server.
class RemoteTest : public PlayerTest {
protected:
    // Runs frames until the task has ended.
    template <class T> static T Finish(Task<T> task) {
        if (!RunUntil([&] { return task.IsDone(); }, 20)) throw std::runtime_error("The task does not end");
        return task.Result();
    }
    // With its ids, and with the requests so far taken.
    void StartOnline();
    // A new start of the program, with its check of the ids.
    static void RestartOnline();
    // The modes of the requests since the last look, as "10 4".
    std::string TakeModes();
    // The next requests get this result, rightly signed.
    void AnswerWith(std::string_view result, int times = 1);
    static std::string Envelope(std::string_view result);

    TestServer server;
};
