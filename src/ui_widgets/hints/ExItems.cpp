#include "ui_widgets/hints/ExItems.h"

#include "camera/ExShow.h"
#include "core/Messages.h"
#include "core/language/Language.h"
#include "core/time/Delay.h"
#include "economy/production/ComponentJobQueue.h"
#include "economy/shop/ExShop.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemData.h"
#include "tourists/clickers/ClickerManager.h"
#include "ui/requests/GUIController.h"
#include "ui/windows/GUIManager.h"

static constexpr float messageSeconds = 2;

static InputRestrictions::Getters OwnedOf(const ComponentJobQueue::ProducerInfo& kinds) {
    InputRestrictions::Getters owned;
    if (const PlayerEntities* entities = PlayerEntities::Current())
        for (const EntityData* kind : kinds)
            for (EntityBase* entity : entities->GetEntities(kind)) owned.push_back(entity);
    return owned;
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

    if (const auto owned = OwnedOf(producers); !owned.empty()) ExShow::ShowObject(nullptr, owned);
    else if (!ShowCollectables(*kind)) Messages::Show(Language::Get("item_not_found"), messageSeconds);
}

void ExItems::LeaveWindowsForProducer(const ItemData* kind) {
    GUIManager::CloseAllWindows();
    Delay::Call({kind, [kind] { ShowProducerDefault(kind); }});
}
