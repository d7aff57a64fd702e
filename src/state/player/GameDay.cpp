#include "state/player/GameDay.h"

#include "engine/system/Strings.h"

static bool HasStruckSince(DateTime moment, int hour) { return Clocks::LastMark(Clocks::DateTimeNow(), hour) > moment; }

// A number that is no date reads as one of the calendar's two ends.
static std::optional<DateTime> DateOf(std::string_view stored) {
    std::optional<int64_t> binary = ParseNumber<int64_t>(stored);
    DateTime date = DateTime::FromBinary(binary.value_or(0));
    return date.Year() > 1 && date.Year() < 9999 ? std::optional(date) : std::nullopt;
}

static int DayOf(DateTime moment) { return int(Clocks::ToTime(Clocks::LastMark(moment)) / DateTime::SecondsPerDay); }

int GameDay::SecondsTillNext() {
    DateTime now = Clocks::DateTimeNow();
    return CeilTo(Clocks::LastMark(now).AddDays(1) - now);
}

// What struck before the load is the load's affair. The first save must not find it again: the day's counts would
// start anew a second time, and what the player has done since would be lost.
void GameDay::OnLoad(std::string_view stored, std::string_view storedDays) {
    std::optional<DateTime> saved = DateOf(stored);
    latestSave = Clocks::DateTimeNow();
    loadedSave = saved.value_or(latestSave);

    days.clear();
    for (std::string_view day : Split(storedDays, ' '))
        if (std::optional<int> number = ParseNumber<int>(day)) Count(*number);
    if (saved && days.empty()) Count(DayOf(*saved));
    dateChanged = !saved || IsNew(latestSave);
    Count(DayOf(latestSave));
}

std::string GameDay::OnSave() {
    latestSave = Clocks::DateTimeNow();
    dateChanged = false;
    Count(DayOf(latestSave));
    return ToText(latestSave.ToBinary());
}

std::string GameDay::Days() const {
    std::string stored;
    for (int day : days) stored += (stored.empty() ? "" : " ") + ToText(day);
    return stored;
}

// Not one before all others: the clock has been set back to it.
bool GameDay::IsNew(DateTime moment) const {
    const int day = DayOf(moment);
    return std::ranges::find(days, day) == days.end() &&
           std::ranges::any_of(days, [=](int played) { return played < day; });
}

void GameDay::Count(int day) {
    constexpr size_t remembered = 30;
    if (std::ranges::find(days, day) != days.end()) return;
    if (days.size() == remembered) days.erase(days.begin());
    days.push_back(day);
}

bool GameDay::HasStruckSinceSave(int hour) const { return HasStruckSince(latestSave, hour); }
bool GameDay::HasStruckSinceLoadedSave(int hour) const { return HasStruckSince(loadedSave, hour); }
