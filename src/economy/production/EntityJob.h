#pragma once

#include "economy/production/EntityProduction.h"

class ItemCraftData;

// One job of a production queue. A reference to it is null once it has finished or was cleared.
class EntityJob : public EntityProduction {
public:
    static constexpr int UnknownLength = -1;

    // A timer, which makes nothing.
    explicit EntityJob(int64_t endingTime, int length = UnknownLength)
        : EntityJob(Item::NoKind, 0, endingTime, length) {}
    EntityJob(int itemId, double count, int64_t endingTime, int length)
        : EntityProduction(itemId, count), endingTime(endingTime), length(length) {}
    EntityJob(const ItemCraftData& recipe, int64_t endingTime);
    explicit EntityJob(const JsonObject& json) { EntityJob::Deserialize(json); }

    // The second of the game clock at which it is done.
    int64_t endingTime = 0;

    // In seconds, as it was queued.
    int Length() const { return length; }
    // The seconds left, never below 0.
    int Timer() const;
    bool IsDone() const;

    JsonObject Serialize() const override;
    void Deserialize(const JsonObject& json) override;

private:
    int length = UnknownLength;
};
