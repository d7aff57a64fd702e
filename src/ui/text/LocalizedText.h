#pragma once

#include "core/language/LanguageReciever.h"
#include "core/language/StringLocale.h"

// Keeps the Text of its object at the text of a key, in the player's language. Without a key it leaves the Text alone.
class LocalizedText : public LanguageReciever {
    OBJECT(LocalizedText, LanguageReciever)
public:
    void SetKey(StringLocale value);

    void ChangedLanguage(LanguageCode) override { Refresh(); }
    void OnEnable() override;

private:
    void Refresh();

    StringLocale key;
};
