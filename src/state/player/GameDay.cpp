#include "state/player/GameDay.h"

#include "core/time/Clocks.h"
#include "engine/system/Strings.h"

static bool HasStruckSince(DateTime moment, int hour) { return Clocks::LastMark(Clocks::DateTimeNow(), hour) > moment; }

// A number that is no date reads as one of the calendar's two ends.
static std::optional<DateTime> DateOf(std::string_view stored) {
    std::optional<int64_t> binary = ParseNumber<int64_t>(stored);
    DateTime date = DateTime::FromBinary(binary.value_or(0));
    return date.Year() > 1 && date.Year() < 9999 ? std::optional(date) : std::nullopt;
}

int GameDay::SecondsTillNext() {
    DateTime now = Clocks::DateTimeNow();
    return CeilTo(Clocks::LastMark(now).AddDays(1) - now);
}

// What struck before the load is the load's affair. The first save must not find it again: the day's counts would
// start anew a second time, and what the player has done since would be lost.
void GameDay::OnLoad(std::string_view stored) {
    std::optional<DateTime> saved = DateOf(stored);
    latestSave = Clocks::DateTimeNow();
    loadedSave = saved.value_or(latestSave);
    dateChanged = !saved || HasStruckSinceLoadedSave(Clocks::DayStartHour);
}

std::string GameDay::OnSave() {
    latestSave = Clocks::DateTimeNow();
    dateChanged = false;
    return ToText(latestSave.ToBinary());
}

bool GameDay::IsDateChangedNow() const { return HasStruckSinceSave(Clocks::DayStartHour); }
bool GameDay::HasStruckSinceSave(int hour) const { return HasStruckSince(latestSave, hour); }
bool GameDay::HasStruckSinceLoadedSave(int hour) const { return HasStruckSince(loadedSave, hour); }
