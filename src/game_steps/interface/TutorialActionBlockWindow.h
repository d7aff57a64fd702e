#pragma once

#include "core/data/TypeSerialized.h"
#include "core/language/StringLocale.h"
#include "quests/steps/TutorialStage.h"

class WindowBase;

// Refuses to open windows of these classes, which takes the place of any earlier block. Without classes it only lifts
// that. A tutorial's block ends with it, another script's stays until the next such step.
class TutorialActionBlockWindow : public TutorialAction {
    OBJECT(TutorialActionBlockWindow, TutorialAction)
public:
    static constexpr std::string_view Name = "Windows/Block";

    std::vector<TypeSerialized> Types;
    StringLocale BlockText;  // tells why; without it they refuse silently

protected:
    void Begin() override;

private:
    static void Lift();
    static bool Refuse();

    static inline std::vector<Ref<WindowBase>> wnds;
    static inline Ref<TutorialBase> BlockOwner;
    static inline StringLocale BlockMessage;
};
