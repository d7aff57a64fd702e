#pragma once

#include "engine/system/Disk.h"
#include "engine/system/Json.h"

// tools/server, running beside the game on a free port of this machine. While this object lives, every service's
// address points at it and its secrets count. It ends with the game, however that ends.
class StandInServer {
public:
    // Its state and secrets are kept in the folder. Throws when it doesn't come up.
    explicit StandInServer(const Disk::Path& folder);
    StandInServer(const StandInServer&) = delete;
    ~StandInServer();

    // As "http://127.0.0.1:PORT".
    const std::string& Address() const { return address; }
    // Gives it an order (tools/server/control.py) and waits for the answer. Throws when that is refused.
    JsonValue Tell(const JsonObject& order);
    // Without warning; the addresses go on pointing at its port.
    void Kill();

private:
    JsonValue ReadAnswer();
    void Close();

    int process = 0, channel = -1;
    std::string address;
};
