#pragma once

#include "core/data/TypeSerialized.h"
#include "quests/steps/TutorialStage.h"

class WindowBase;

// Waits until a window of that class is open; without a class, until any opens.
class TutorialConditionWindowOpened : public TutorialCondition {
    OBJECT(TutorialConditionWindowOpened, TutorialCondition)
public:
    static constexpr std::string_view Name = "Conditions/WindowOpen";

    TypeSerialized WindowType;

    std::string Autoname() const override;
    void OnLoaded() override;

protected:
    void Begin() override;

private:
    void OnWindowOpened(WindowBase& window);

    // How older data names the class.
    Ref<WindowBase> Target;
};
