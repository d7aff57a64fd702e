#pragma once

#include "quests/steps/TutorialStage.h"
#include "state/items/ItemData.h"

// Waits until the player has hardly any of that seed left, in store and on his fields. Once its lesson has been played,
// it waits for ever, until the game is started anew.
class TutorialConditionFewSeeds : public TutorialCondition {
    OBJECT(TutorialConditionFewSeeds, TutorialCondition)
public:
    static constexpr std::string_view Name = "Conditions/FewSeeds";

    Ref<ItemData> Seeds;

protected:
    void Begin() override;

private:
    bool HasHelped();
    void CheckLater();
    void Check();

    std::optional<int> playedBefore;  // this run of the game
};
