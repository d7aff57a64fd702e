/*
 * Ties a tab to one page: a click hands the page to the window, which shows it.
 */
#include "online/profiles/UIProfilePageButton.h"

#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "online/profiles/UIProfilesMenu.h"
#include "online/profiles/UIProfilesMenuPage.h"
#include "presentation/switching/ModeSwitcher.h"

FIELDS(UIProfilePageButton, button, mode, page)

void UIProfilePageButton::OnEnable() {
    // IsActive tells whether the page can be opened, not whether it is on screen, so several tabs
    // may look Open at once.
    mode->SetMode(page->IsActive() ? Looks::Open : Looks::Closed);
    button->OnClick.AddOnce<&UIProfilePageButton::OpenPage>(this);
}

void UIProfilePageButton::OnDisable() { button->RemoveAllListeners(); }

void UIProfilePageButton::OpenPage() {
    if (page->IsActive() && UIProfilesMenu::Instanse()) UIProfilesMenu::Instanse()->OpenPage(page);
}
