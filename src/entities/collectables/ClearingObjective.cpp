#include "entities/collectables/ClearingObjective.h"

#include "entities/collectables/EntityCollectable.h"
#include "state/entities/PlayerEntities.h"

FIELDS(ClearingObjective)

ItemList ClearingObjective::Bonus(const ItemList& perClick) const {
    return Item::Process(perClick, [&](const Item& item) { item.SetCount(std::ceil(item.Count() * Cost())); });
}

bool ClearingObjective::Count(const EntityBase& removed) {
    const int worth = Player::IsCurrent(removed.GetPlayer()) ? WorthOf(removed) : 0;
    Progress += worth;
    return worth > 0;
}

// What is in its last animation has left the save already. It would never be counted after a load, and the target
// may be all that there is.
JsonObject ClearingObjective::Serialize() const {
    int progress = Progress;
    if (const PlayerEntities* farm = PlayerEntities::Current())
        for (const EntityCollectable* entity : farm->GetEntities<EntityCollectable>())
            if (entity->IsTemporary() && entity->Lives() == 0) progress += WorthOf(*entity);
    JsonObject json = Objective::Serialize();
    json.Set("p", progress);
    json.Set("t", Target());
    return json;
}

void ClearingObjective::Deserialize(const JsonObject& json) {
    Objective::Deserialize(json);
    Progress = json.GetWithin("p", 0, 0, EntityIDs::MaxNumber);
    SetTarget(json.GetWithin("t", 1, 0, EntityIDs::MaxNumber));
}
