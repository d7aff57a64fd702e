#include "ui_widgets/hints/ExItems.h"

#include "camera/ExShow.h"
#include "core/Messages.h"
#include "core/language/Language.h"
#include "core/time/Delay.h"
#include "economy/production/ComponentJobQueue.h"
#include "economy/production/ComponentJobQueueData.h"
#include "economy/shop/ExShop.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemData.h"
#include "tourists/clickers/ClickerManager.h"
#include "ui/requests/GUIController.h"
#include "ui/windows/GUIManager.h"

static constexpr float messageSeconds = 2;

// What is ready is nearer to him than what he could begin, and that than what he has to wait for.
static int ReadinessOf(const EntityBase& producer, int itemId) {
    const auto* queue = producer.GetData<ComponentJobQueueData>();
    if (!queue) return 0;
    if (std::ranges::any_of(queue->GetDrop(), [&](const EntityDrop* drop) { return drop->ID() == itemId; })) return 2;
    return queue->GotJob() || queue->GotDrop() ? 0 : 1;
}

static InputRestrictions::Getters ReadiestOf(const ComponentJobQueue::ProducerInfo& kinds, int itemId) {
    InputRestrictions::Getters best;
    int bestReadiness = 0;
    if (const PlayerEntities* entities = PlayerEntities::Current())
        for (const EntityData* kind : kinds)
            for (EntityBase* entity : entities->GetEntities(kind)) {
                const int readiness = ReadinessOf(*entity, itemId);
                if (readiness > bestReadiness) best.clear();
                bestReadiness = std::max(bestReadiness, readiness);
                if (readiness == bestReadiness) best.push_back(entity);
            }
    return best;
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
    for (EntityData* producer : producers)
        if (ExShop::CanBuy(producer).IsSuccess()) return GUIController::ShowShop(producer);

    if (const auto owned = ReadiestOf(producers, kind->id); !owned.empty()) ExShow::ShowObject(nullptr, owned);
    else if (!ShowCollectables(*kind)) Messages::Show(Language::Get("item_not_found"), messageSeconds);
}

void ExItems::LeaveWindowsForProducer(const ItemData* kind) {
    GUIManager::CloseAllWindows();
    Delay::Call({kind, [kind] { ShowProducerDefault(kind); }});
}
