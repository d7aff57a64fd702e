/*
 * Looks up rooms and slot effects in the one data asset, and answers with null, an empty list or
 * default effects while there is none, so callers need no check of their own for the asset.
 */
#include "side_features/interiors/InteriorData.h"

#include "core/collections/ExList.h"
#include "engine/object/Fields.h"

FIELDS(SlotEffects::Settings, duration, cycleDelay, useColors, startColor, endColor, mode, useSize, size, useSlide,
       slide)
FIELDS(SlotEffects::AppearEffect, name, effectOrder)
FIELDS(SlotEffects, cleanPreview, buildPreview, appearEffects)
FIELDS(InteriorData, rooms, effects)

const RoomData* InteriorData::GetRoom(std::string_view name) {
    if (const InteriorData* data = Instance())
        for (const RoomData& room : data->rooms)
            if (room.name == name) return &room;
    return nullptr;
}

std::vector<std::string> InteriorData::roomList() {
    std::vector<std::string> names;
    if (const InteriorData* data = Instance())
        for (const RoomData& room : data->rooms) ExList::AddOnce(names, room.name);
    return names;
}

const SlotEffects& InteriorData::Effects() {
    // Static because the function returns a reference, which must outlive the call.
    static const SlotEffects none;
    const InteriorData* data = Instance();
    return data ? data->effects : none;
}
