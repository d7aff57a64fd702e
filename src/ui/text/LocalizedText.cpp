/*
 * Writes the key's text into the Text whenever the key is set, the component is enabled or the
 * language changes.
 */
#include "ui/text/LocalizedText.h"

#include "engine/object/Fields.h"
#include "engine/ui/Text.h"

FIELDS(LocalizedText, key)

void LocalizedText::SetKey(StringLocale value) {
    key = std::move(value);
    Refresh();
}

void LocalizedText::OnEnable() {
    LanguageReciever::OnEnable();
    Refresh();
}

void LocalizedText::Refresh() {
    if (Text* text = GetComponent<Text>(); text && key.IsAssigned()) text->SetText(key.Text());
}
