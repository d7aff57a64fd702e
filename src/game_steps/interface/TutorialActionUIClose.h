#pragma once

#include "core/data/TypeSerialized.h"
#include "quests/steps/TutorialStage.h"

class WindowBase;

// Closes a window. Without one, it closes all that are open, also those that only their own button closes.
class TutorialActionUIClose : public TutorialAction {
    OBJECT(TutorialActionUIClose, TutorialAction)
public:
    static constexpr std::string_view Name = "Windows/CloseWindow";

    Ref<WindowBase> Target;
    TypeSerialized WindowType;  // how data names a target, which stands elsewhere in the scene

protected:
    void Begin() override;
};
