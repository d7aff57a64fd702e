#include "core/time/DateTime.h"

#include "engine/system/Clock.h"
#include "engine/system/Math.h"

namespace chrono = std::chrono;

static constexpr int64_t unixEpoch = 62'135'596'800;
static constexpr int64_t ticksPerDay = DateTime::SecondsPerDay * DateTime::TicksPerSecond;
static constexpr chrono::sys_days firstDay = chrono::year(1) / 1 / 1;
static constexpr uint64_t localMark = 1ull << 63, utcMark = 1ull << 62, tickBits = utcMark - 1;

static int64_t OffsetTicksAt(int64_t utcTicks) {
    return Clock::UtcOffset(double(utcTicks / DateTime::TicksPerSecond - unixEpoch)) * DateTime::TicksPerSecond;
}

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second) {
    chrono::sys_days monthStart = (chrono::year(Clamp(year, 1, 9999)) / 1 + chrono::months(month - 1)) / 1;
    double days = double((monthStart - firstDay).count()) + day - 1;
    *this = AddSeconds(((days * 24 + hour) * 60 + minute) * 60 + second);
}

DateTime DateTime::FromTicks(int64_t ticks) {
    DateTime value;
    value.ticks = Clamp(ticks, 0, (LastSecond + 1) * TicksPerSecond - 1);
    return value;
}

DateTime DateTime::FromUnixTime(double unixTime) {
    return FromTime(unixEpoch + Clock::UtcOffset(unixTime)).AddSeconds(unixTime);
}

// The offset belongs to the moment in UTC, which only the offset tells: the second guess is right.
int64_t DateTime::ToBinary() const {
    int64_t utc = ticks - OffsetTicksAt(ticks - OffsetTicksAt(ticks));
    return int64_t((uint64_t(utc) & tickBits) | localMark);
}

DateTime DateTime::FromBinary(int64_t binary) {
    auto ticks = int64_t(uint64_t(binary) & tickBits);
    if (!(uint64_t(binary) & (localMark | utcMark))) return FromTicks(ticks);
    // East of Greenwich the first local hours lie before tick 0, and have wrapped around.
    if (ticks > int64_t(utcMark) - ticksPerDay) ticks -= int64_t(utcMark);
    return FromTicks(ticks + OffsetTicksAt(ticks));
}

// Whole seconds and their fraction go apart: a double can't hold every count of ticks.
DateTime DateTime::AddSeconds(double seconds) const {
    int64_t whole = Clamp(TruncateTo<int64_t>(seconds), -LastSecond, LastSecond);
    return FromTicks(ticks + whole * TicksPerSecond + RoundTo<int64_t>(std::fmod(seconds, 1) * TicksPerSecond));
}

chrono::year_month_day DateTime::Calendar() const { return firstDay + chrono::days(ticks / ticksPerDay); }

std::string ToText(DateTime value) {
    char text[72];
    std::snprintf(text, sizeof text, "%04d-%02d-%02d %02d:%02d:%02d", value.Year(), value.Month(), value.Day(),
                  value.Hour(), value.Minute(), value.Second());
    return text;
}
