#pragma once

#include "quests/steps/TutorialStage.h"

// Votes on whether the entity targets can be tapped, for the rest of the run or until a Reset.
class TutorialActionSetClickable : public TutorialAction {
    OBJECT(TutorialActionSetClickable, TutorialAction)
public:
    static constexpr std::string_view Name = "Entities/SetClickable";

    enum class ClickType : uint8_t { No, Yes, Reset };

    ClickType IsClickable = ClickType::No;
    uint8_t Priority = 5;

protected:
    void Begin() override;
};
ENUM(TutorialActionSetClickable::ClickType, No, Yes, Reset)
