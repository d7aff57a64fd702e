/*
 * Lets a producer accept jobs up to its number of queue slots, and starts the effects of its gains
 * at the matching icons of its bubble after a short delay.
 */
#include "entities/producers/EntityBusiness.h"

#include "camera/bubbles/BubbleIcon.h"
#include "camera/bubbles/BubbleNode.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemDatabase.h"

FIELDS(EntityBusiness)

static constexpr float GainDelay = 0.4f;

static SceneObject& SourceOf(const ItemData& item, SceneObject& anchor) {
    for (BubbleIcon* bubble : anchor.GetComponentsBelow<BubbleIcon>())
        if (item.icon == bubble->GetSprite()) return bubble->GetObject();
    return anchor;
}

// With 3 slots, a working business is idle at 2 jobs and no longer at 3.
bool EntityBusiness::IsIdle() const { return !IsWorking() || int(Jobs()->GetJobs().size()) < Jobs()->GetQueueSlots(); }

// On the list, so that the gains reach the counters also when the building goes meanwhile.
void EntityBusiness::ShowGains(PlayerItems::EffectStack gains) {
    Controller()->StartRoutine(WaitAndDrop(this, std::move(gains)));
}

Routine EntityBusiness::WaitAndDrop(Ref<EntityBusiness> business, PlayerItems::EffectStack gains) {
    co_await Seconds(GainDelay);
    // The business may have been destroyed during the wait, hence the second look. Without it or
    // its bubble the gains merely keep the source they came with, and are still executed below.
    if (BubbleNode* anchor = business ? business->GetBubbleNode() : nullptr)
        for (auto& gain : gains)
            if (ItemData* item = ItemDatabase::Instance()[gain.ID]) gain.Object = &SourceOf(*item, anchor->GetObject());
    PlayerItems::EffectDelayExecute(std::move(gains));
}
