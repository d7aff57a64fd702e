#pragma once

// A date and time of the local wall clock, in ticks of 100 ns since 0001-01-01; the years 1 to 9999.
class DateTime {
public:
    static constexpr int64_t TicksPerSecond = 10'000'000, SecondsPerDay = 86'400;
    static constexpr int64_t LastSecond = 315'537'897'599;  // of the year 9999

    DateTime() = default;
    // A month or a day beyond its range runs on into the next.
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
    static DateTime FromTicks(int64_t ticks);
    // From the seconds of the game clock.
    static DateTime FromTime(int64_t time) { return DateTime().AddSeconds(double(time)); }
    static DateTime FromUnixTime(double unixTime);

    // As saves keep it: the ticks of the same moment in UTC, with the top bit set.
    int64_t ToBinary() const;
    static DateTime FromBinary(int64_t binary);

    int64_t Ticks() const { return ticks; }
    int Year() const { return int(Calendar().year()); }
    int Month() const { return int(unsigned(Calendar().month())); }
    int Day() const { return int(unsigned(Calendar().day())); }
    int Hour() const { return SecondOfDay() / 3600; }
    int Minute() const { return SecondOfDay() / 60 % 60; }
    int Second() const { return SecondOfDay() % 60; }
    // The midnight at which its day began.
    DateTime Date() const { return FromTicks(ticks - ticks % (SecondsPerDay * TicksPerSecond)); }

    DateTime AddSeconds(double seconds) const;
    DateTime AddHours(double hours) const { return AddSeconds(hours * 3600); }
    DateTime AddDays(double days) const { return AddSeconds(days * SecondsPerDay); }
    // In seconds.
    double operator-(DateTime earlier) const { return double(ticks - earlier.ticks) / TicksPerSecond; }
    auto operator<=>(const DateTime&) const = default;

    // "2025-06-16 12:00:00".
    friend std::string ToText(DateTime value);

private:
    std::chrono::year_month_day Calendar() const;
    int SecondOfDay() const { return int(ticks / TicksPerSecond % SecondsPerDay); }

    int64_t ticks = 0;
};
