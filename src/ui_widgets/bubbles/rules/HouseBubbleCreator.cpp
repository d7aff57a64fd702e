/*
 * Shows a producer's state by bubbles: its products when ready, a sleepy bubble or a moving
 * producer's request when idle, and a smile after feeding. ShowBubble, OnIdle and OnStart stop the
 * node's routines, so that a Timeout still waiting can't put up a bubble for a state that has
 * passed.
 */
#include "ui_widgets/bubbles/rules/HouseBubbleCreator.h"

#include "camera/bubbles/BubbleNode.h"
#include "camera/bubbles/ExBubbleIcon.h"
#include "entities/producers/EntityMovingProducer.h"
#include "ui_widgets/bubbles/rules/ProductBubbles.h"

static constexpr float SecondsUntilAsleep = 1, SmileSeconds = 3;

void HouseBubbleCreator::Init() {
    EntityProducer::OnReady.AddOnce<&ShowBubble>();
    EntityProducer::OnIdle.AddOnce<&OnIdle>();
    // Collecting is treated like a start: OnStart clears the bubbles once nothing is ready any
    // more.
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
    // A moving producer shows its request at once. Others wait a second first, and a start within
    // that second cancels the sleepy bubble before it appears.
    if (dynamic_cast<EntityMovingProducer*>(&producer)) ChangeBubble(producer);
    else anchor->StartRoutine(Timeout(ChangeBubble, &producer));
}

void HouseBubbleCreator::OnStart(EntityProducer& producer) {
    BubbleNode* anchor = ProductBubbles::OwnAnchor(producer);
    // While products are still ready their bubbles stay, and nothing below runs.
    if (!anchor || producer.IsReady()) return;
    Bubbles::StopNodeRoutines(anchor);
    Bubbles::HideAll(anchor);
    // It was fed just now.
    if (auto* moving = dynamic_cast<EntityMovingProducer*>(&producer);
        moving && moving->Charges() == moving->ChargesMax()) {
        // With charges at 3 of 3 it smiles; at 2 of 3 the node just stays empty.
        BubbleGroup* group = anchor->GroupAdd(BubbleKey());
        group->AddPrefab(BubbleType::Smile);
        group->RemoveGroup(SmileSeconds);
    }
}

void HouseBubbleCreator::OnBonusEnd(EntityProducer& producer) {
    if (producer.IsIdle()) return OnIdle(producer);
    Bubbles::HideAll(ProductBubbles::OwnAnchor(producer));
    ShowBubble(producer);
}

void HouseBubbleCreator::ChangeBubble(EntityProducer& producer) {
    // OnIdle takes OwnAnchor, which a field has too, so a field's Timeout may run and then ends
    // here without a bubble.
    BubbleNode* anchor = ProductBubbles::BuildingAnchor(producer);
    if (!anchor) return;
    BubbleGroup* group = anchor->GroupAdd(ProductBubbles::GroupKey);
    auto* moving = dynamic_cast<EntityMovingProducer*>(&producer);
    if (moving) ExBubbleIcon::Icon(group, moving->Request().Icon(), BubbleType::Drop);
    else group->AddPrefab(BubbleType::Zzz);
}

Routine HouseBubbleCreator::Timeout(void (*action)(EntityProducer&), Ref<EntityProducer> producer) {
    co_await Seconds(SecondsUntilAsleep);
    // The producer may have gone during the wait, so the reference is tested only now.
    if (producer) action(*producer);
}
