#pragma once

#include "quests/steps/TutorialStage.h"

class ItemData;

// Makes a recipe's tile in the open producer window the interface target: the one for that product, else the first.
class TutorialActionSelectReceipe : public TutorialAction {
    OBJECT(TutorialActionSelectReceipe, TutorialAction)
public:
    static constexpr std::string_view Name = "Targets/UISelectReceipe";

    Ref<ItemData> Data;

protected:
    void Begin() override;
};
