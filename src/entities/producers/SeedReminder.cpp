/*
 * Decides whether giving away seeds would leave a farm short, by weighing what stays in store and
 * what the fields will bring against a need that grows with the farm.
 */
#include "entities/producers/SeedReminder.h"

#include "core/language/Language.h"
#include "economy/boosters/VIP.h"
#include "entities/producers/EntityFarm.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/PlayerItems.h"

// From so many a whole farm is sown again within two or three harvests.
static constexpr double MostNeeded = 4;
static constexpr int SeedsOfAField = 2;

bool SeedReminder::LeavesTooFew(const Item& given) {
    const PlayerEntities* farm = PlayerEntities::Current();
    if (!farm || !EntityFarm::IsSeed(given.Data()) || VIP::BoosterIsUnlocked(BoosterType::FreeSeeds)) return false;
    const double fields = double(farm->GetEntities<EntityFarm>().size());
    const double left = PlayerItems::Current()->ItemCount(given.Id()) - given.Count();
    const double toCome = SeedsOfAField * EntityFarm::FieldsWith(given.Id());
    // Six fields need 3 seeds, eight or more need 4. With six fields, 0 left and one field
    // growing, 0 + 2 is below 3 and warns; 1 left makes 3 and doesn't. A negative rest means he
    // hasn't that many to give, so there is no warning.
    return left >= 0 && left + toCome < std::min(fields / 2, MostNeeded);
}

std::string SeedReminder::WarningBefore(const ItemList& given) {
    return std::ranges::any_of(given, &SeedReminder::LeavesTooFew) ? Language::Get("leaves_few_seeds") : "";
}
