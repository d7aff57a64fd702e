#pragma once

#include "engine/object/Enum.h"

enum class CanBuyResult : uint8_t {
    Success = 0,
    FailNotBuyable = 1,
    FailInsufficientLevel = 2,
    FailLimitReached = 4,
    FailNeedParent = 8,
    FailPoplulationLimit = 16,
    FailCustom = 32,
};
ENUM(CanBuyResult, Success, FailNotBuyable, FailInsufficientLevel, FailLimitReached, FailNeedParent,
     FailPoplulationLimit, FailCustom)
FLAGS(CanBuyResult)

// All reasons why an entity can't be bought, and the text key of the one to tell.
struct CanBuyInfo {
    // The message is the name of the lowest flag.
    CanBuyInfo(CanBuyResult type = CanBuyResult::Success);
    CanBuyInfo(CanBuyResult type, std::string message) : Type(type), Message(std::move(message)) {}

    operator CanBuyResult() const { return Type; }
    bool IsSuccess() const { return Type == CanBuyResult::Success; }

    CanBuyResult Type;
    std::string Message;
};
