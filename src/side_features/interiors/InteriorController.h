#pragma once

#include "side_features/interiors/InteriorData.h"
#include "state/player/PlayerStored.h"

// How far a player has decorated the rooms.
class InteriorController : public PlayerStored<InteriorController> {
    OBJECT(InteriorController, PlayerStoredBase)
public:
    int GetFinishedCount(const RoomData& room) const;
    std::vector<const BuildStep*> GetNextSteps(const RoomData& room);

    std::string_view GetNameShort() const override { return "room"; }
    std::string_view GetNameFull() const override { return "Interiors"; }
    // Without rooms there is no progress, and whatever a profile holds is left as it is.
    bool CanSave() const override { return false; }
    JsonObject Serialize() override { return nullptr; }
    void Deserialize(const JsonObject&) override {}
};
