/*
 * Lists the pack's fields and builds its one-line description for logs.
 */
#include "economy/shop/EntityBuildData.h"

#include "engine/object/Fields.h"
#include "state/entities/EntityData.h"

FIELDS(EntityBuildData, maxSelfCount, Item, FinalizePrice, time, Rewards, level, PopulationRequired, Parent,
       minParentCount)

std::string EntityBuildData::LogName() const {
    std::string details;
    if (!ItemType()) details += " Price is null!";
    if (!std::ranges::all_of(Rewards, &::Item::Data)) details += " Reward is null!";
    // Reached only when neither the price nor a reward lacks its item data, so an incomplete pack
    // shows that in place of its price.
    if (details.empty()) details = Price() == 0 ? " Free" : Format(" {0} {1} per unit", Price(), Item.Name());
    return Format("Shop Pack (Level {0}, {1}){2}", level, maxSelfCount < 1 ? "Infinite" : ToText(maxSelfCount),
                  details);
}
