#include "game_steps/dialogs/UIInvitation.h"

#include "core/language/StringLocale.h"
#include "engine/object/Fields.h"
#include "engine/ui/Text.h"
#include "game_steps/quests/UIQuestNotification.h"

FIELDS(UIInvitation, panel, speaker, text)
METHODS(UIInvitation, Accept)

void UIInvitation::OnWake() {
    instance = this;
    Hide();
}

void UIInvitation::Show(const StringLocale& line) {
    const auto* quests = UIQuestNotification::Instance();
    speaker->SetActive(!quests || !quests->IsShown());
    if (panel->IsActive()) return;
    text->SetText(line.Text());
    panel->SetActive(true);
    justShown.Start();
}

void UIInvitation::Hide() { panel->SetActive(false); }
bool UIInvitation::IsShown() const { return panel->IsActive(); }

void UIInvitation::Accept() {
    if (!justShown.IsOn()) OnAccepted();
}
