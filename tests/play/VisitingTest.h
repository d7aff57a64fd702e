#pragma once

#include "online/profiles/Players.h"
#include "play/PlayTest.h"
#include "support/TestInterface.h"
#include "support/TestServer.h"

// With the stand-in server, from which the farms of others come.
class VisitingTest : public PlayTest {
protected:
    // At a friend's farm, or at home, once he is on his way.
    static void Arrive() {
        if (!RunUntil([] { return !Players::IsLoading(); }, 30)) throw std::runtime_error("He does not arrive");
        RunFor(2);
        TestInterface::Settle();
    }

    TestServer server;
};
