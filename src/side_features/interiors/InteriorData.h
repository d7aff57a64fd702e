#pragma once

#include "core/data/DataAssetInstance.h"
#include "side_features/interiors/RoomData.h"
#include "side_features/interiors/SlotEffects.h"

// The rooms that can be decorated. They live as long as the game, so pointers to them may be kept.
class InteriorData : public DataAssetInstance<InteriorData> {
    OBJECT(InteriorData, Object)
public:
    static const RoomData* GetRoom(std::string_view name);
    // Each name once.
    static std::vector<std::string> roomList();

    static const SlotEffects::Settings& cleanMode() { return Effects().cleanPreview; }
    static const SlotEffects::Settings& buildMode() { return Effects().buildPreview; }
    static const std::vector<SlotEffects::AppearEffect>& appearEffects() { return Effects().appearEffects; }

private:
    static const SlotEffects& Effects();

    std::vector<RoomData> rooms;
    SlotEffects effects;
};
