#include "ui_widgets/hints/ExItems.h"

#include "camera/ExShow.h"
#include "core/Messages.h"
#include "core/language/ExLocalization.h"
#include "core/language/Language.h"
#include "core/time/Delay.h"
#include "economy/production/ComponentJobQueue.h"
#include "economy/production/ComponentJobQueueData.h"
#include "economy/shop/ExShop.h"
#include "entities/construction/EntityBuilder.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"
#include "tourists/clickers/ClickerManager.h"
#include "ui/requests/GUIController.h"
#include "ui/windows/GUIManager.h"

static constexpr float messageSeconds = 2;

namespace {

enum class Way { None, Empty, Start, Wait, Take };

Way WayTo(const ItemData& item, const EntityBase& producer) {
    const auto* queue = producer.GetData<ComponentJobQueueData>();
    const bool isDead = producer.CurrentEntityState() == EntityState::BROKEN;  // a plant
    if (!queue || isDead || !ComponentJobQueue::IsInUse(producer)) return Way::None;
    auto isIt = [&](const EntityProduction* product) { return product->ID() == item.id; };
    if (std::ranges::any_of(queue->GetDrop(), isIt)) return Way::Take;
    if (std::ranges::any_of(queue->GetJobs(), isIt, &Owned<EntityJob>::Get)) return Way::Wait;
    const ItemCraftData* recipe = queue->GetRecipe(&item);
    if (!recipe || recipe->Level > Player::Current()->Level() || queue->IsFull()) return Way::None;
    return queue->IsOpen() ? Way::Start : Way::Empty;
}

struct Nearest {
    Way way;
    std::vector<EntityBase*> producers;
    InputRestrictions::Getters Shown() const { return {producers.begin(), producers.end()}; }
};

// Those of the shortest way that there is, from the given one on.
Nearest NearestWay(const ItemData& item, const ComponentJobQueue::ProducerInfo& kinds, Way longest = Way::None) {
    Nearest best{longest, {}};
    if (const PlayerEntities* entities = PlayerEntities::Current())
        for (const EntityData* kind : kinds)
            for (EntityBase* entity : entities->GetEntities(kind)) {
                const Way way = WayTo(item, *entity);
                if (way > best.way) best = {way, {}};
                if (way == best.way) best.producers.push_back(entity);
            }
    return best;
}

InputRestrictions::Getters SitesOf(const ComponentJobQueue::ProducerInfo& kinds) {
    InputRestrictions::Getters sites;
    if (const PlayerEntities* entities = PlayerEntities::Current())
        for (const EntityData* kind : kinds)
            std::ranges::copy_if(entities->GetEntities(kind), std::back_inserter(sites),
                                 [](EntityBase* entity) { return dynamic_cast<EntityBuilder*>(entity); });
    return sites;
}

}

// False when no group of them has anything to show or to say.
static bool ShowCollectables(const ItemData& kind) {
    const ClickerManager* manager = ClickerManager::Instance();
    if (!manager) return false;
    if (const auto objects = manager->GetGroupEntities(&kind, false); !objects.empty())
        return ExShow::ShowObject(nullptr, objects), true;
    for (int index : manager->GetProducer(kind.id))
        if (const StringLocale& message = manager->FindGroup(index)->NotFoundMessage; message.IsAssigned())
            return Messages::Show(message, messageSeconds), true;
    return false;
}

void ExItems::ShowProducerDefault(const ItemData* kind, ProducerType) {
    if (!kind) return;
    const auto& producers = ComponentJobQueue::Instance().GetProducers(kind->id);
    // Whoever has an oven isn't sent to buy another one for three loaves, unless it has no room for them.
    if (const auto able = NearestWay(*kind, producers, Way::Empty).Shown(); !able.empty())
        return ExShow::ShowObject(nullptr, able);
    for (EntityData* producer : producers)
        if (ExShop::CanBuy(producer).IsSuccess()) return GUIController::ShowShop(producer);
    if (const auto busy = NearestWay(*kind, producers).Shown(); !busy.empty()) return ExShow::ShowObject(nullptr, busy);
    // An animal can only be bought once its home stands.
    ComponentJobQueue::ProducerInfo awaited = producers;
    for (EntityData* producer : producers) {
        EntityData* home = ExShop::GetParent(producer);
        if (home && ExShop::CanBuy(home).IsSuccess()) return GUIController::ShowShop(home);
        if (home) awaited.push_back(home);
    }
    if (const auto sites = SitesOf(awaited); !sites.empty()) return ExShow::ShowObject(nullptr, sites);
    if (!ShowCollectables(*kind)) Messages::ShowKey("item_not_found", messageSeconds);
}

void ExItems::LeaveWindowsForProducer(const ItemData* kind) {
    if (!Player::IsAtHome()) return Messages::ShowKey("item_at_home", messageSeconds);
    GUIManager::CloseAllWindows();
    Delay::Call({kind, [kind] { ShowProducerDefault(kind); }});
}
