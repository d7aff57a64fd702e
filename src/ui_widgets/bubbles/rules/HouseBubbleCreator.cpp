#include "ui_widgets/bubbles/rules/HouseBubbleCreator.h"

#include "camera/bubbles/BubbleNode.h"
#include "camera/bubbles/ExBubbleIcon.h"
#include "economy/producers/EntityProducer.h"
#include "ui_widgets/bubbles/rules/ProductBubbles.h"

static constexpr float SecondsUntilAsleep = 1;

void HouseBubbleCreator::Init() {
    EntityProducer::OnReady.AddOnce<&ShowBubble>();
    EntityProducer::OnIdle.AddOnce<&OnIdle>();
    EntityProducer::OnCollect.AddOnce<&OnStart>();
    EntityProducer::OnStart.AddOnce<&OnStart>();
    EntityProducer::OnBonusEnd.AddOnce<&OnBonusEnd>();
}

void HouseBubbleCreator::ShowBubble(EntityProducer& producer) {
    BubbleNode* anchor = ProductBubbles::BuildingAnchor(producer);
    if (!anchor) return;
    Bubbles::StopNodeRoutines(anchor);
    if (!producer.IsReady()) return;
    BubbleGroup* group = anchor->GroupAdd(ProductBubbles::GroupKey);
    for (Sprite* icon : ProductBubbles::Icons(producer)) ExBubbleIcon::Icon(group, icon, BubbleType::Drop);
}

void HouseBubbleCreator::OnIdle(EntityProducer& producer) {
    BubbleNode* anchor = ProductBubbles::OwnAnchor(producer);
    if (!anchor || producer.IsWorking() || producer.IsReady()) return;
    Bubbles::StopNodeRoutines(anchor);
    anchor->StartRoutine(Timeout(ChangeBubble, &producer));
}

void HouseBubbleCreator::OnStart(EntityProducer& producer) {
    BubbleNode* anchor = ProductBubbles::OwnAnchor(producer);
    if (!anchor || producer.IsReady()) return;
    Bubbles::StopNodeRoutines(anchor);
    Bubbles::HideAll(anchor);
}

void HouseBubbleCreator::OnBonusEnd(EntityProducer& producer) {
    if (producer.IsIdle()) return OnIdle(producer);
    Bubbles::HideAll(ProductBubbles::OwnAnchor(producer));
    ShowBubble(producer);
}

void HouseBubbleCreator::ChangeBubble(EntityProducer& producer) {
    if (BubbleNode* anchor = ProductBubbles::BuildingAnchor(producer))
        anchor->GroupAdd(ProductBubbles::GroupKey)->AddPrefab(BubbleType::Zzz);
}

Routine HouseBubbleCreator::Timeout(void (*action)(EntityProducer&), Ref<EntityProducer> producer) {
    co_await Seconds(SecondsUntilAsleep);
    if (producer) action(*producer);
}
