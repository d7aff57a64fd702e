#pragma once

#include "core/time/DateTime.h"
#include "engine/scene/Component.h"

// The game clock: whole seconds of the local wall clock. Every timer and stored time is an absolute value on it.
// It follows the device's clock, also when that is set back. Start-up puts the service beside all scenes.
class Clocks : public Component {
    OBJECT(Clocks, Component)
public:
    static constexpr int DayStartHour = 5;
    // Of the calendar. A saved moment of the game clock is read within it, so that sums of moments can't overflow.
    static constexpr int64_t LastSecond = DateTime::LastSecond;

    // As of this frame, or of the return from the background; 0 until the service has woken.
    static int64_t Time() { return time; }
    // Once in each frame in which the second has changed, by however much.
    static inline Event<> OnTick;
    // Before that, when it is an earlier second: whatever waits for a moment bounds it anew.
    static inline Event<> OnSetBack;

    static DateTime DateTimeNow();
    static int64_t UnixTime();
    static int64_t ToTime(DateTime moment) { return moment.Ticks() / DateTime::TicksPerSecond; }

    // A moment that is waited for, but at most so many seconds from now. A clock that is set back, perhaps while the
    // game is closed, must make no wait longer than one that begins now.
    static int64_t Bounded(int64_t moment, int64_t longestWait) { return std::min(moment, time + longestWait); }

    // The last time, at or before a moment, that the clock showed that hour: where the moment's game day began.
    static DateTime LastMark(DateTime moment, int hour = DayStartHour);
    // The next of the hours to come, today or tomorrow.
    static int GetClosestHour(std::span<const int> hours);
    // "1:05" from an hour on, "04:09" below.
    static std::string SecToTimeWithoutLetters(double seconds);

    void OnWake() override;
    void OnFrame() override;
    void OnApplicationPause(bool paused) override;

private:
    static void Follow();

    static inline int64_t time = 0, lastTick = 0;
};
