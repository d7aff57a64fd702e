#include "entities/producers/SeedReminder.h"

#include "core/Messages.h"
#include "core/language/ExLocalization.h"
#include "core/language/Language.h"
#include "entities/producers/EntityFarm.h"
#include "quests/orders/QuestHelper.h"
#include "quests/orders/Tasks.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemData.h"

namespace {

// What grows soon gives new ones.
bool IsShort(const Item& seeds) {
    const double fields = double(PlayerEntities::Current()->GetEntities<EntityFarm>().size());
    const double held = PlayerItems::Current()->ItemCount(seeds.Id());
    const bool isGrowing = held > 0 ? !EntityFarm::IsLastSeed(Item(seeds.Id(), held)) : !EntityFarm::IsAllSpent(seeds);
    return 2 * held < fields && !isGrowing;
}

void OnOrderComplete(Tasks& book, const SharedOrder& order) {
    if (&book != Tasks::Current() || !PlayerEntities::Current()) return;
    for (const Item& taken : QuestHelper::ToItems(order->Tasks))
        if (EntityFarm::IsSeed(taken.Data()) && IsShort(taken))
            return Messages::Show(Language::Get("few_seeds", ExLocalization::CapitalLocalize(taken.Name())));
}

}

void SeedReminder::Install() { Tasks::OnGlobalQuestComplete.AddOnce<&OnOrderComplete>(); }
