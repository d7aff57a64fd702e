/*
 * Lists receivers while they are enabled, so that TellAll can reach them, and raises the event
 * last.
 */
#include "core/language/LanguageReciever.h"

#include "engine/object/Fields.h"

FIELDS(LanguageReciever)

void LanguageReciever::TellAll(LanguageCode code) {
    // Walks a copy, because a hook may enable or disable receivers and so change the list.
    for (Ref<LanguageReciever> receiver : std::vector(active))
        if (receiver && receiver->IsActiveAndEnabled()) receiver->ChangedLanguage(code);
    OnLanguageChanged(code);
}

void LanguageReciever::OnEnable() { active.push_back(this); }
void LanguageReciever::OnDisable() { std::erase(active, this); }
