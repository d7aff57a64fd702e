#pragma once

#include "quests/steps/TutorialStage.h"
#include "state/items/PlayerItems.h"

// Waits until the player holds so many of an item.
class TutorialConditionsOnItemCollected : public TutorialCondition {
    OBJECT(TutorialConditionsOnItemCollected, TutorialCondition)
public:
    static constexpr std::string_view Name = "Conditions/ItemCollected";

    Ref<::ItemData> ItemData;
    int Count = 1;
    bool instantComplete = true;  // he may hold them already; else one more has to come

    std::string Autoname() const override;

protected:
    void Begin() override;

private:
    bool IsHeld() const;
    void OnItemUpdated(Player& player, int id, double change, SceneObject* source, DisplayType display, bool isFirst);
};
