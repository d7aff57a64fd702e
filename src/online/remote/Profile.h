#pragma once

#include "engine/system/Json.h"

// What the profile service keeps: a profile holds gamings, and a gaming holds saves, each list with the newest first.
// They are plain values, which a dialog can keep while the list is fetched again. Dates are shown as they came.

struct Save {
    explicit Save(const JsonObject& json = nullptr);

    int id;
    std::string level, coin, gem, DateTime, gmt;
    int myGaming = 0;  // the id of the gaming that holds it
};

// One installation's part of a profile.
struct Gaming {
    explicit Gaming(const JsonObject& json = nullptr);
    const Save* GetLastSave() const { return saves.empty() ? nullptr : &saves.front(); }

    int id, deviceId, LastSaveNum;
    std::string model, create, update, gmt;
    std::vector<Save> saves;
    // Only Remote::StoreOldProfile sets these.
    int profileId = 0;
    bool justCreated = false;
};

struct Profile {
    explicit Profile(const JsonObject& json = nullptr);
    int SaveCount() const;
    // Of the newest gaming that has one; else null.
    const Save* LastSave() const;

    int id;
    std::string date, gmt;
    bool isOld;  // it came from the older profile server
    std::vector<Gaming> gamings;
};
