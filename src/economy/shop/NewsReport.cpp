/*
 * Works out what a player level brings by comparing each kind's shop pack at that level with the
 * one a level below, then adds recipes and farm entities that open at exactly that level. The
 * result lives in one static report, which CreateReport refills and IsNewEntity reads.
 */
#include "economy/shop/NewsReport.h"

#include "core/collections/ExList.h"
#include "economy/production/ComponentJobQueueData.h"
#include "economy/shop/ComponentShopData.h"
#include "state/entities/EntityDatabase.h"
#include "state/entities/IUnlockable.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemData.h"

NewsReport& NewsReport::CurrentReport() {
    static NewsReport currentReport;
    return currentReport;
}

NewsReport& NewsReport::CreateReport(int level) {
    // The assignment empties the static report in place, so a reference kept from an earlier call
    // shows the new contents.
    NewsReport& report = CurrentReport() = {};
    for (EntityData* kind : EntityDatabase::Instance()) report.AddNewsOfKind(*kind, level);
    report.AddNewsOfFarm(level);
    return report;
}

void NewsReport::AddNewsOfKind(EntityData& kind, int level) {
    const auto* shop = kind.GetData<ComponentShopData>();
    const EntityBuildData* now = shop ? shop->GetPackLast(level, ComponentShopData::Population, 0) : nullptr;
    if (!now) return;
    // With packs at level 2 for one entity and at level 6 for two, level 2 finds no earlier pack
    // and lists the kind as new, level 6 adds a capacity of 2 - 1 = 1, and level 7 finds the same
    // pack twice and adds nothing.
    const EntityBuildData* before = shop->GetPackLast(level - 1, ComponentShopData::Population, 0);
    if (!before) NewEntities.push_back(&kind);
    else if (before != now) IncreasedCapacity.push_back({&kind, now->maxSelfCount - before->maxSelfCount});

    // A recipe opens once both its own level and its product's are reached: with 3 and 5 it is
    // news at level 5.
    if (const auto* queue = kind.GetData<ComponentJobQueueData>())
        for (const ItemCraftData* recipe : queue->RecipeList)
            if (ItemData* product = recipe->Item.Data(); product && std::max(recipe->Level, product->Level) == level)
                NewReceipes.push_back(product);
}

void NewsReport::AddNewsOfFarm(int level) {
    const PlayerEntities* farm = PlayerEntities::Current();
    if (!farm) return;
    for (EntityBase* entity : farm->GetEntities())
        if (auto* locked = dynamic_cast<IUnlockable*>(entity); locked && locked->GetUnlockLevel() == level)
            Unlocked.push_back(entity);

    // This pass waits for the first to finish, so that a kind listed there is found wherever its
    // entity stands. It adds one entity per kind.
    for (EntityBase* entity : farm->GetEntities()) {
        auto isSameKind = [&](EntityBase* listed) { return &listed->GetEntityData() == &entity->GetEntityData(); };
        if (OnRepairOpens.Any(false, *entity, level) && !ExList::Contains(Unlocked, isSameKind))
            Unlocked.push_back(entity);
    }
}

bool NewsReport::IsNewEntity(const EntityData* kind) {
    const NewsReport& report = CurrentReport();
    return ExList::Contains(report.NewEntities, kind) ||
           ExList::Contains(report.IncreasedCapacity, [&](const EntityCapacity& more) { return more.Entity == kind; });
}

int NewsReport::ShopNewsCount(DatabaseCategory category) const {
    auto isOfCategory = [&](const EntityData* kind) { return kind->Category() == category; };
    return int(std::ranges::count_if(NewEntities, isOfCategory) +
               std::ranges::count_if(IncreasedCapacity, isOfCategory, &EntityCapacity::Entity));
}

void NewsReport::RemoveFromNews(DatabaseCategory category) {
    std::erase_if(NewEntities, [&](const EntityData* kind) { return kind->Category() == category; });
    std::erase_if(IncreasedCapacity, [&](const EntityCapacity& more) { return more.Entity->Category() == category; });
}
