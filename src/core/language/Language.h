#pragma once

#include "core/language/LanguageCode.h"
#include "engine/system/Strings.h"

class DateTime;

// What the player reads, by key; the case of a key doesn't count. Each area of the game has its own file,
// data/languages/en/AREA.json and data/languages/ru/AREA.json: { "storage_title": "Barn", "level_n": "Level {0}" }.
namespace Language {

// At start-up: the stored choice, else the device's language, else the settings' default.
void Init();
LanguageCode CurrentLanguage();
// Those that have texts.
std::vector<LanguageCode> Available();
// Stores the choice and tells every LanguageReciever. For one that is not available it takes the first that is,
// and answers false.
bool SwitchLanguage(LanguageCode code);

bool Has(std::string_view key);
// A placeholder without a value stays. A missing key shows as "#!#key#!#", with the values behind it.
std::string GetWith(std::string_view key, std::span<const std::string> values);
template <class... Values> std::string Get(std::string_view key, const Values&... values) {
    return GetWith(key, std::array<std::string, sizeof...(Values)>{ToText(values)...});
}

// A duration, by its two largest units.
std::string SecToTime(double seconds);
std::string HourToString(int hour);
// "6/16/2025 1:05 pm", "16.06.2025 13:05".
std::string ShortDateTime(DateTime moment);

}
