/*
 * Keeps the game clock in step with the wall clock and does the sums around it. Time() changes
 * only on waking, in a frame and on a pause or return, so all code within a frame sees the same
 * second.
 */
#include "core/time/Clocks.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"

FIELDS(Clocks)

DateTime Clocks::DateTimeNow() { return DateTime::FromUnixTime(Clock::UnixNow()); }

int64_t Clocks::UnixTime() { return FloorTo<int64_t>(Clock::UnixNow()); }

DateTime Clocks::LastMark(DateTime moment, int hour) {
    DateTime mark = moment.Date().AddHours(hour);
    // At 03:00 today's 05:00 is still to come, so yesterday's counts.
    return mark <= moment ? mark : mark.AddDays(-1);
}

int Clocks::GetClosestHour(std::span<const int> hours) {
    if (hours.empty()) return DayStartHour;
    // Hours to come sort before those that are past, the current one included: of 5, 12 and 20, it
    // is 20 at 14:00 and 5 at 21:00.
    return std::ranges::min(hours, {}, [now = DateTimeNow().Hour()](int hour) { return std::pair(hour <= now, hour); });
}

std::string Clocks::SecToTimeWithoutLetters(double seconds) {
    auto twoDigits = [](int64_t number) { return Format(number < 10 ? "0{0}" : "{0}", number); };
    int64_t whole = std::max<int64_t>(TruncateTo<int64_t>(seconds), 0), minutes = whole / 60;
    if (minutes >= 60) return Format("{0}:{1}", minutes / 60, twoDigits(minutes % 60));
    return Format("{0}:{1}", twoDigits(minutes), twoDigits(whole % 60));
}

void Clocks::OnWake() { time = lastTick = ToTime(DateTimeNow()); }

void Clocks::Follow() {
    const int64_t previous = std::exchange(time, ToTime(DateTimeNow()));
    if (time < previous) OnSetBack();
}

void Clocks::OnFrame() {
    Follow();
    // Compared with the last tick, not with the previous time, so a second that passed during a
    // pause still ticks in the next frame.
    if (std::exchange(lastTick, time) != time) OnTick();
}

// The service is told first: whoever returns with it would still see the moment at which the player left.
void Clocks::OnApplicationPause(bool) { Follow(); }
