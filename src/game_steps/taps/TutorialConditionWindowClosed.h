#pragma once

#include "core/data/TypeSerialized.h"
#include "quests/steps/TutorialStage.h"

class WindowBase;

// Waits until the window of that class is closed; without a class, for ever.
class TutorialConditionWindowClosed : public TutorialCondition {
    OBJECT(TutorialConditionWindowClosed, TutorialCondition)
public:
    static constexpr std::string_view Name = "Conditions/WindowClosed";

    TypeSerialized WindowType;

    std::string Autoname() const override;

protected:
    void Begin() override;

private:
    void OnWindowClosed(WindowBase& window);
};
