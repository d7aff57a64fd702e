/*
 * Shows an invitation panel, draws attention to it now and then while Show is repeated, and passes
 * its acceptance to the listeners of OnAccepted.
 */
#include "game_steps/dialogs/UIInvitation.h"

#include "core/language/StringLocale.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Text.h"
#include "game_steps/quests/UIQuestNotification.h"
#include "presentation/appearance/PopOnEnable.h"

FIELDS(UIInvitation, panel, speaker, text, button)
METHODS(UIInvitation, Accept)

void UIInvitation::OnWake() {
    instance = this;
    Hide();
}

void UIInvitation::Show(const StringLocale& line) {
    const auto* quests = UIQuestNotification::Instance();
    // Set on each call, even with the panel open, since the quest notification may come or go
    // meanwhile.
    speaker->SetActive(!quests || !quests->IsShown());
    if (panel->IsActive()) return Beckon();
    text->SetText(line.Text());
    panel->SetActive(true);
    EventSystem::Renew(GetObject());
    beckoned = Clock::Now();
}

// He may be waiting for her to go on.
void UIInvitation::Beckon() {
    constexpr double pause = 6;
    // Shown at 10, the button pops at 16 at the earliest, and next at 22.
    if (Clock::Now() < beckoned + pause) return;
    beckoned = Clock::Now();
    PopOnEnable::DoScaling(button);
}

void UIInvitation::Hide() { panel->SetActive(false); }
bool UIInvitation::IsShown() const { return panel->IsActive(); }

void UIInvitation::Accept() { OnAccepted(); }
