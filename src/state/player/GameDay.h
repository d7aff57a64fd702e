#pragma once

#include "core/time/DateTime.h"

// When a profile was last saved, and what that means for things that come once a game day.
class GameDay {
public:
    static int SecondsTillNext();

    // They take and give the save time as the profile keeps it.
    void OnLoad(std::string_view stored);
    std::string OnSave();

    DateTime LoadedSave() const { return loadedSave; }
    bool IsDateChanged() const { return dateChanged; }
    bool IsDateChangedNow() const;
    bool HasStruckSinceSave(int hour) const;
    bool HasStruckSinceLoadedSave(int hour) const;

private:
    DateTime loadedSave, latestSave;
    bool dateChanged = false;
};
