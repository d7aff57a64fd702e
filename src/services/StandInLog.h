#pragma once

#include "engine/system/Json.h"

// Where a stand-in for a service writes what it was asked to do: a file of the save folder, with a line for each call.
// A full file takes the place of the one before, as NAME.old.
class StandInLog {
public:
    static constexpr size_t FullBytes = 256 << 10;

    explicit StandInLog(std::string_view fileName) : fileName(fileName) {}
    void Note(std::string_view call, std::initializer_list<JsonValue> arguments = {});

private:
    std::string fileName;
    bool toldOfFailure = false;
};
