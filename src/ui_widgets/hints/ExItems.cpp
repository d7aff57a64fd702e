#include "ui_widgets/hints/ExItems.h"

#include "camera/ExShow.h"
#include "core/Messages.h"
#include "core/time/Delay.h"
#include "economy/production/ComponentJobQueue.h"
#include "economy/shop/ExShop.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemData.h"
#include "tourists/clickers/ClickerManager.h"
#include "ui/requests/GUIController.h"
#include "ui/windows/GUIManager.h"

static constexpr float messageSeconds = 2;

// The shop at the first that can be bought, else the nearest that he has; false when there is neither.
static bool ShowAnyOf(const ComponentJobQueue::ProducerInfo& kinds) {
    for (EntityData* kind : kinds)
        if (ExShop::CanBuy(kind).IsSuccess()) return GUIController::ShowShop(kind), true;
    InputRestrictions::Getters owned;
    if (const PlayerEntities* farm = PlayerEntities::Current())
        for (const EntityData* kind : kinds) std::ranges::copy(farm->GetEntities(kind), std::back_inserter(owned));
    ExShow::ShowObject(nullptr, owned);
    return !owned.empty();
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
    // An animal can only be bought once its home stands.
    ComponentJobQueue::ProducerInfo homes;
    for (const EntityData* producer : producers)
        if (EntityData* home = ExShop::GetParent(producer)) homes.push_back(home);
    if (ShowAnyOf(producers) || ShowAnyOf(homes) || ShowCollectables(*kind)) return;
    Messages::ShowKey("item_not_found", messageSeconds);
}

void ExItems::LeaveWindowsForProducer(const ItemData* kind) {
    if (!Player::IsAtHome()) return Messages::ShowKey("item_at_home", messageSeconds);
    GUIManager::CloseAllWindows();
    Delay::Call({kind, [kind] { ShowProducerDefault(kind); }});
}
