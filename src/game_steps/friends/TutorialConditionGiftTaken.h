#pragma once

#include "quests/steps/TutorialStage.h"
#include "state/items/Item.h"

// Waits until a friend's present is taken; one that was taken today already will do if the friend is named.
class TutorialConditionGiftTaken : public TutorialCondition {
    OBJECT(TutorialConditionGiftTaken, TutorialCondition)
public:
    static constexpr std::string_view Name = "Social/Gift Taken";

    std::string Sender;  // the friend's id; empty is anybody

protected:
    void Begin() override;

private:
    void OnGiftTaken(const ItemList&, const std::string& friendId, SceneObject*);
};
