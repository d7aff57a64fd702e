/*
 * Fills one row of a scrolling list with a tourist's name, icon, remaining time and wishes. OnShow
 * rebuilds the row from the data it holds at that moment and listens to the tourist's job queue
 * only while a job runs. Progress events then refresh just the timer, while the finish event goes
 * through OnShow again. OnHide ends the listening.
 */
#include "tourists/windows/UITouristCenterItem.h"

#include "camera/ExShow.h"
#include "core/language/Language.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "state/entities/EntityData.h"
#include "tourists/tourists/EntityTourist.h"
#include "tourists/windows/UITouristCenterItemIcon.h"
#include "ui/lists/GUIList.h"
#include "world/links/EntityGUIManager.h"

FIELDS(UITouristCenterItem, icon, mobName, timer, targets)

void UITouristCenterItem::OnShow() {
    const EntityTourist* tourist = Tourist();
    ComponentJobQueueData* queue = tourist ? tourist->Job() : nullptr;
    const bool isInside = queue && queue->GotJob();
    Follow(isInside ? queue : nullptr);
    if (isInside) RefreshTimer(*queue, *queue->GetCurrentJob());
    else timer->SetText("");

    icon->GetObject().SetActive(tourist);
    mobName->SetText(tourist ? tourist->Name() : "???");
    if (!tourist) return targets->Clear();
    icon->SetSprite(tourist->GetEntityData().icon);
    ShowWishes(*tourist);
}

void UITouristCenterItem::OnHide() { Follow(nullptr); }

void UITouristCenterItem::Follow(ComponentJobQueueData* queue) {
    // The old subscriptions go first, so a row shown again for another tourist no longer hears the
    // former one's queue.
    heard.Stop();
    if (!queue) return;
    heard.To<&UITouristCenterItem::RefreshTimer>(queue->OnProduceUpdate);
    heard.To<&UITouristCenterItem::EndRefresh>(queue->OnProduceFinish);
}

void UITouristCenterItem::RefreshTimer(ComponentJobQueueData&, EntityJob& job) {
    timer->SetText(Language::SecToTime(job.Timer()));
}

void UITouristCenterItem::ShowWishes(const EntityTourist& tourist) {
    const EntityBase* target = tourist.CurrentTarget();
    const auto& requests = tourist.Requests();
    targets->Clear(int(requests.size()), true);
    for (int i = 0; i < std::ssize(requests); ++i) {
        const EntityTourist::Request& request = requests[size_t(i)];
        // A request names a kind of attraction and the target is one entity, so they are matched
        // through the entity's data.
        const bool isCurrent = target && &target->GetEntityData() == request.Target;
        auto mode = UITouristCenterItemIcon::Mode::Open;
        // A complete wish at his current target is Leaving while his job runs and Seen once it has
        // ended; an incomplete one there needs a quest to be Visited, otherwise it stays Open.
        if (request.IsComplete)
            mode = isCurrent && tourist.Job()->GotJob() ? UITouristCenterItemIcon::Mode::Leaving
                                                        : UITouristCenterItemIcon::Mode::Seen;
        else if (isCurrent && tourist.Quest()) mode = UITouristCenterItemIcon::Mode::Visited;
        targets->GetItem<UITouristCenterItemIcon>(i)->Init(request.Target ? request.Target->icon : nullptr, mode);
    }
}

void UITouristCenterItem::OnPointerClick(PointerEvent& event) {
    EntityTourist* tourist = Tourist();
    if (event.dragging || !tourist) return;
    // Only a tourist with neither quest nor job is shown himself; for the others the tap goes to
    // the target, and does nothing if there is none.
    if (!tourist->Quest() && !tourist->Job()->GotJob()) {
        ExShow::ShowObject(nullptr, tourist);
        if (!tourist->IsPresentReady()) EntityGUIManager::OpenEntityInterface(*tourist);
    } else if (EntityBase* target = tourist->CurrentTarget()) {
        ExShow::ShowObject(nullptr, target);
        EntityGUIManager::OpenEntityInterface(*target);
    }
}
