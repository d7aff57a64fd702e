/*
 * Keeps a job as the second at which it ends, so the time left is worked out from the clock and
 * nothing has to be counted down or saved each second.
 */
#include "economy/production/EntityJob.h"

#include "core/time/Clocks.h"
#include "economy/production/ItemCraftData.h"

EntityJob::EntityJob(const ItemCraftData& recipe, int64_t endingTime)
    : EntityJob(recipe.Item.Id(), recipe.Item.Count(), endingTime, recipe.Time) {}

// IsDone is asked first so that a passed end never gives a negative number: at second 70, an end
// of 100 gives 30 and an end of 60 gives 0.
int EntityJob::Timer() const { return IsDone() ? 0 : TruncateTo(double(endingTime - Clocks::Time())); }
bool EntityJob::IsDone() const { return Clocks::Time() >= endingTime; }

JsonObject EntityJob::Serialize() const {
    JsonObject json = EntityProduction::Serialize();
    json.Set("t", endingTime);
    json.Set("l", length);
    return json;
}

void EntityJob::Deserialize(const JsonObject& json) {
    EntityProduction::Deserialize(json);
    endingTime = json.GetWithin("t", Clocks::Time(), 0, Clocks::LastSecond);
    length = json.GetWithin("l", UnknownLength, UnknownLength, INT_MAX);
}
