#pragma once

#include "engine/scene/Component.h"
#include "engine/system/Json.h"

class Player;

// A saved section of a profile. Every player gets one of each concrete class, made from the template
// "sections/<Class>" where there is one. Derive from PlayerStored.
class PlayerStoredBase : public Component {
    OBJECT(PlayerStoredBase, Component)
public:
    // Known, like the other sections, from OnWake on.
    Player* GetPlayer() const;

    // Its key in the profile, and how messages name it.
    virtual std::string_view GetNameShort() const = 0;
    virtual std::string_view GetNameFull() const = 0;

    // While false, the profile keeps the section's former text. Here: while its player's farm is shown.
    virtual bool CanSave() const;
    // None when there is nothing to keep. Should it throw, the former text stays.
    virtual JsonObject Serialize() = 0;

    // A section may be loaded many times; the object is none when the profile has nothing for it. Every section's
    // BeforeDeserialize comes a frame before the first Deserialize. What they throw fails the load.
    virtual void BeforeDeserialize(const JsonObject&) {}
    virtual void Deserialize(const JsonObject& json) = 0;

    // Its player is switched on or off, around a visit.
    virtual void OnActivated() {}
    virtual void OnDeactivated() {}

    virtual bool SelfTest();

private:
    friend class Player;
    Ref<Player> player;
};
