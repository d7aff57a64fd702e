/*
 * Handles one place in an attraction's list, whose mode follows from its tourist: none is Empty,
 * one without a running job is Waiting, one with a job is Staying. The window calls Init on every
 * refresh, and the mode set there decides what a tap does. Only a staying tourist's queue is
 * followed, to keep the timer and the speed-up price current.
 */
#include "tourists/windows/UITouristTargetItem.h"

#include "camera/ExShow.h"
#include "core/language/Language.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "presentation/switching/ModeSwitcher.h"
#include "state/entities/PlayerEntities.h"
#include "tourists/tourists/EntityTourist.h"
#include "tourists/windows/UITouristCenter.h"
#include "tourists/windows/UITouristTarget.h"
#include "ui/requests/GUIController.h"
#include "ui/windows/GUIManager.h"
#include "ui_widgets/messages/SoaringText.h"

FIELDS(UITouristTargetItem, mobIcon, tapButton, timer, speedupPrice, speedupPriceIcon, modes)

void UITouristTargetItem::OnWake() { tapButton->OnClick.AddOnce<&UITouristTargetItem::OnTap>(this); }

EntityTourist* UITouristTargetItem::Target() const { return target; }

void UITouristTargetItem::Init(EntityBase& attraction, EntityTourist* tourist) {
    GUIItem::Init();
    owner = &attraction;
    // The window's refreshes often pass the same tourist again; the event system is renewed only
    // when the place really changes hands.
    if (std::exchange(target, tourist) != tourist) EventSystem::Renew(GetObject());
    // Done before the return for an empty place, which would otherwise go on showing the former
    // guest's time.
    Follow(nullptr);
    if (!tourist) return modes->SetMode(Mode::Empty);

    mobIcon->SetSprite(tourist->GetEntityData().icon);
    ComponentJobQueueData& queue = *tourist->Job();
    modes->SetMode(queue.GotJob() ? Mode::Staying : Mode::Waiting);
    if (!queue.GotJob()) return;
    Follow(&queue);
    lastPrice.Forget();
    RefreshTimer(queue, *queue.GetCurrentJob());
}

void UITouristTargetItem::Follow(ComponentJobQueueData* queue) {
    // Exactly one queue is followed at a time; followed remembers which, so the handler can be
    // taken off it when the place changes or is disabled.
    if (followed) followed->OnProduceUpdate.Remove<&UITouristTargetItem::RefreshTimer>(this);
    followed = queue;
    if (queue) queue->OnProduceUpdate.Add<&UITouristTargetItem::RefreshTimer>(this);
}

void UITouristTargetItem::RefreshTimer(ComponentJobQueueData& queue, EntityJob& job) {
    timer->SetText(Language::SecToTime(job.Timer()));
    lastPrice.Show(TruncateTo(queue.SpeedUpPrice()), *speedupPriceIcon, *speedupPrice);
}

void UITouristTargetItem::OnTap() {
    const auto mode = Mode(modes->Mode());
    if (mode == Mode::Empty) return FindGuest();
    if (!target) return;
    if (mode == Mode::Staying) {
        // When the speed-up is refused, the bank opens for gems.
        if (!target->Job()->SpeedUp()) GUIController::ShowBank(Item::GemID());
    } else if (auto* window = GetObject().GetComponentAbove<UITouristTarget>()) {
        window->InitFeedBlock(*target);
    }
}

void UITouristTargetItem::FindGuest() const {
    // Not by his target: a stroller may be on his way past an attraction, too.
    auto isFree = [](const EntityTourist& tourist) { return !tourist.IsTemporary() && !tourist.Quest(); };
    auto wishesToCome = [&](const EntityTourist::Request& request) {
        return !request.IsComplete && owner && request.Target == &owner->GetEntityData();
    };
    // The first tourist who is neither temporary nor on a quest and still has an open wish for
    // this kind of attraction is shown. If none fits, the centre's window opens, and the message
    // appears over it only when there are tourists at all.
    const auto guests = PlayerEntities::Current()->GetEntities<EntityTourist>();
    for (EntityTourist* tourist : guests)
        if (isFree(*tourist) && std::ranges::any_of(tourist->Requests(), wishesToCome))
            return ExShow::ShowObject(nullptr, tourist);
    GUIManager::OpenWindow<UITouristCenter>();
    // An empty town's window says so itself.
    if (!guests.empty()) SoaringText::ShowTag("attraction_nobody");
}
