/*
 * Set remembers the view and, if its entity has a job queue, follows the drag on the map: each
 * step refreshes the figures, and the end hides the owner's bubbles. Refresh shows what the
 * producer's first recipe yields, or hides the bubble if there is none.
 */
#include "ui_widgets/bubbles/legacy/HouseHintBubble.h"

#include "camera/bubbles/BubbleGroup.h"
#include "camera/bubbles/BubbleText.h"
#include "core/text/ShortNumbers.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/object/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "entities/producers/EntityProducer.h"
#include "world/map/Map.h"

FIELDS(HouseHintBubble, icon, textProfit, textBonus)

void HouseHintBubble::Set(EntityView& view) {
    // Ends the listening for an earlier view, even if the new one turns out to have no queue.
    drag.Stop();
    entityView = &view;
    if (!view.Entity() || !view.Entity()->GetData<ComponentJobQueueData>()) return;
    drag.To<&Self::OnDragEnd>(Map::OnDragEnd);
    drag.To<&Self::OnDragCellProgress>(Map::OnDragCellProgress);
    Refresh();
}

void HouseHintBubble::Refresh() {
    auto* producer = dynamic_cast<EntityProducer*>(entityView ? entityView->Entity() : nullptr);
    auto* queue = producer ? producer->GetData<ComponentJobQueueData>() : nullptr;
    if (queue && !queue->RecipeList.empty()) SetHouseInfo(EntityDrop(*queue->RecipeList.front()));
    else Hide();
}

void HouseHintBubble::SetHouseInfo(const EntityDrop& drop, const std::map<int, double>& factors) {
    auto found = factors.find(drop.ID());
    // An item without a factor counts as 1. A count of 10 with a factor of 1.5 shows 15, and 0.5
    // goes to the bonus text.
    double factor = found == factors.end() ? 1 : found->second;
    icon->SetSprite(Item(drop).Icon());
    textProfit->SetText(ToStringShortened(RoundTo<int64_t>(drop.Count * factor)));
    textBonus->SetText(BubbleText::BonusText(float(factor - 1)));
}

RoutineHandle HouseHintBubble::Hide() {
    drag.Stop();
    GetObject().SetActive(false);
    return {};
}

void HouseHintBubble::OnDragEnd(IMapObject&, bool&) {
    drag.Stop();
    Bubbles::Hide(Owner());
}
