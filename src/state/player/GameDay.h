#pragma once

#include "core/time/Clocks.h"

// When a profile was last saved, and what that means for things that come once a game day. A day counts once, however
// often the clock is set back and right again; one that was wrong for a while costs no day.
class GameDay {
public:
    static int SecondsTillNext();

    // They take and give the save time and the latest days as the profile keeps them.
    void OnLoad(std::string_view stored, std::string_view storedDays);
    std::string OnSave();
    std::string Days() const;

    DateTime LoadedSave() const { return loadedSave; }
    bool IsDateChanged() const { return dateChanged; }
    bool IsDateChangedNow() const { return IsNew(Clocks::DateTimeNow()); }
    bool HasStruckSinceSave(int hour) const;
    bool HasStruckSinceLoadedSave(int hour) const;

private:
    bool IsNew(DateTime moment) const;
    void Count(int day);

    std::vector<int> days;  // that have been played, as they came
    DateTime loadedSave, latestSave;
    bool dateChanged = false;
};
