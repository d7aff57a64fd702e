#pragma once

#include "state/items/Item.h"

struct BuildStep {
    ItemList price;
};

struct RoomData {
    std::string name;
    std::vector<BuildStep> buildOrder;
};

// The rooms that can be decorated; there are none so far.
class InteriorData {
public:
    static std::vector<std::string> roomList();
    static const RoomData* GetRoom(std::string_view name);
};
