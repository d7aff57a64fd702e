#pragma once

#include "quests/steps/TutorialStage.h"
#include "state/items/Item.h"

// Lays an item on the ground, and doesn't wait until it is picked up.
class TutorialActionSpawnItem : public TutorialAction {
    OBJECT(TutorialActionSpawnItem, TutorialAction)
public:
    static constexpr std::string_view Name = "Misc/SpawnItem";

    ::Item Item;
    Vector3 Position;
    Ref<Sprite> CustomImage;  // in place of the item's icon, until the next load

    std::string Autoname() const override;

protected:
    void Begin() override;
};
