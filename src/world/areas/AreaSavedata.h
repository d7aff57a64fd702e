#pragma once

#include "state/player/PlayerStored.h"

// Which areas a player has opened or paid for. The state itself lives in the scene's areas, which all players share:
// each load replaces it.
class AreaSavedata : public PlayerStored<AreaSavedata> {
    OBJECT(AreaSavedata, PlayerStoredBase)
public:
    static void Install();

    std::string_view GetNameShort() const override { return "zn"; }
    std::string_view GetNameFull() const override { return "Zones"; }
    bool CanSave() const override;
    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;
    // True when the table of prices has an item without a kind.
    bool SelfTest() override;
};
