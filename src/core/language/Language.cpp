/*
 * Holds the current language and its table of texts, and answers lookups from them. Init chooses a
 * language and loads it; SwitchLanguage stores the choice, loads it and then tells the receivers.
 * Until a table is loaded, lookups find nothing and give marked keys. SecToTime takes its words
 * from the table, while the hour and date formats are fixed here and depend only on the current
 * code.
 */
#include "core/language/Language.h"

#include "core/language/LanguageReciever.h"
#include "core/language/LanguageTable.h"
#include "core/language/LocalizationSettings.h"
#include "core/text/StringUtils.h"
#include "core/time/DateTime.h"
#include "engine/system/Device.h"
#include "engine/system/Log.h"
#include "engine/system/Preferences.h"

namespace Language {

static constexpr std::string_view preferenceKey = "Language";
static LanguageCode current = LanguageCode::N;
static LanguageTable table;

static bool IsAvailable(LanguageCode code) { return !LanguageTable::FilesOf(code).empty(); }

static void Load(LanguageCode code) {
    current = code;
    table = LanguageTable(code);
}

static std::optional<LanguageCode> Choose() {
    std::string device = Device::Current().Facts().language;
    // No code bears these two names, and cutting them at the underscore would leave "zh", which no
    // longer tells traditional Chinese from simplified.
    if (device == "zh_TW" || device == "zh_HK") device = "TW";
    // From the most to the least specific: "pt_BR", which is no code, is tried again as "pt". A
    // name that is unknown or has no texts passes the turn to the next.
    for (const std::string& name : {Preferences::GetText(preferenceKey), device, device.substr(0, device.find('_'))})
        if (auto code = FromText<LanguageCode>(name); code && IsAvailable(*code)) return code;
    if (auto* settings = LocalizationSettings::Instance()) return settings->DefaultLanguage;
    return {};
}

void Init() {
    // Without a choice the code stays N and the table stays empty.
    if (auto code = Choose()) Load(*code);
}

LanguageCode CurrentLanguage() { return current; }

std::vector<LanguageCode> Available() {
    std::vector<LanguageCode> codes;
    for (EnumName known : NamesOfEnum(LanguageCode()))
        if (IsAvailable(LanguageCode(known.value))) codes.push_back(LanguageCode(known.value));
    return codes;
}

bool SwitchLanguage(LanguageCode code) {
    if (!IsAvailable(code)) {
        Log::Warning(Format("The language {0} is not available", code));
        // The inner call stores, loads and announces the replacement. It goes no deeper, since a
        // code from Available passes the test above.
        if (auto others = Available(); !others.empty()) SwitchLanguage(others.front());
        return false;
    }
    Preferences::SetText(preferenceKey, ToText(code));
    // Must come before TellAll, so that receivers who look up their texts get the new ones.
    Load(code);
    LanguageReciever::TellAll(code);
    return true;
}

bool Has(std::string_view key) { return table.Find(StringUtils::ToLower(key)); }

std::string GetWith(std::string_view key, std::span<const std::string> values) {
    if (key.empty()) return {};
    // The table keeps its keys in lower case and compares them exactly.
    std::string lowered = StringUtils::ToLower(key);
    if (const std::string* text = table.Find(lowered)) return FormatTexts(*text, values);
    std::string marked = "#!#" + lowered + "#!#";
    for (const std::string& value : values) marked += ", " + value;
    return marked;
}

// Keys end in the number whose form they have in the Slavic languages: 1, 2 or 5.
static std::string Counted(std::string_view key, int64_t count) {
    // 21 takes form 1, 22 form 2 and 25 form 5. The numbers 11 to 14 take form 5 whatever their
    // last digit, and so does 111.
    int64_t last = count % 10;
    bool teen = count % 100 >= 11 && count % 100 <= 14;
    return Get(Format("{0}{1}", key, teen || last == 0 || last > 4 ? 5 : last == 1 ? 1 : 2), count);
}

std::string SecToTime(double duration) {
    // Fractions are cut off, and a negative duration counts as 0.
    int64_t whole = std::max<int64_t>(TruncateTo<int64_t>(duration), 0);
    int64_t days = whole / 86400, hours = whole / 3600 % 24, minutes = whole / 60 % 60, seconds = whole % 60;
    // A smaller unit is left out when it is 0, and what lies below it is dropped: 90000 seconds
    // give 1 day and 1 hour, 3605 give just 1 hour.
    if (days > 0) return Counted("time_d", days) + (hours > 0 ? " " + Counted("time_h", hours) : "");
    if (hours > 0) return minutes > 0 ? Get("time_hm", hours, minutes) : Counted("time_h", hours);
    if (minutes > 0) return seconds > 0 ? Get("time_ms", minutes, seconds) : Get("time_m", minutes);
    return Get("time_s", seconds);
}

std::string HourToString(int hour) {
    hour = Clamp(hour, 0, 23);
    if (current == LanguageCode::RU) return Format("{0}:00", hour);
    // Hour 0 becomes "12 am", 12 becomes "12 pm" and 13 becomes "1 pm".
    return Format(hour < 12 ? "{0} am" : "{0} pm", hour % 12 == 0 ? 12 : hour % 12);
}

std::string ShortDateTime(DateTime moment) {
    auto twoDigits = [](int number) { return Format(number < 10 ? "0{0}" : "{0}", number); };
    const int hour = moment.Hour();
    if (current == LanguageCode::RU)
        return Format("{0}.{1}.{2} {3}:{4}", twoDigits(moment.Day()), twoDigits(moment.Month()), moment.Year(), hour,
                      twoDigits(moment.Minute()));
    return Format("{0}/{1}/{2} {3}:{4} {5}", moment.Month(), moment.Day(), moment.Year(),
                  hour % 12 == 0 ? 12 : hour % 12, twoDigits(moment.Minute()), hour < 12 ? "am" : "pm");
}

}
