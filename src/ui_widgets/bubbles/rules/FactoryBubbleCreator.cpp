/*
 * Compares the product icons that wait in a producer with the bubbles over it and changes the
 * difference. Five producer events lead to ValidateBubbles, which first removes the bubbles
 * without a waiting product and then adds one for each icon left over. A tap on such a bubble goes
 * to Collect, which looks up a product by the icon.
 */
#include "ui_widgets/bubbles/rules/FactoryBubbleCreator.h"

#include "camera/bubbles/BubbleNode.h"
#include "camera/bubbles/ExBubbleIcon.h"
#include "engine/draw/Sprite.h"
#include "entities/producers/EntityProducer.h"
#include "ui_widgets/bubbles/BubbleButton.h"
#include "ui_widgets/bubbles/rules/ProductBubbles.h"

namespace {

// Leaves in the list the icons that no bubble shows yet.
void RemoveStaleBubbles(BubbleGroup& group, std::vector<Sprite*>& icons) {
    float delay = 0;
    for (BubbleIcon* bubble : group.GetBubbles<BubbleIcon>()) {
        // The erase both strikes a shown icon off the list and tells whether the bubble is still
        // wanted. With bubbles A, B and icons B, C, A is removed and only C is left to add. A
        // leaving bubble is skipped before the erase, so its icon gets a new bubble.
        if (bubble->IsLeaving() || std::erase(icons, bubble->GetSprite())) continue;
        bubble->Remove(delay);
        // Stale bubbles go one after another: at once, after one delay, after two.
        delay += BubbleGroup::AnimationDelay;
    }
}

// Looked up at the tap: a storage that ran full may have taken the first product of that kind and left the others.
void Collect(EntityProducer& producer, const Sprite* icon) {
    if (EntityDrop* product = ProductBubbles::Find(producer, icon)) producer.TryCollect(product);
}

void AddBubble(BubbleGroup& group, EntityProducer& producer, Sprite* icon) {
    ExBubbleButton::AddOnClick(ExBubbleIcon::Icon(&group, icon, BubbleType::Drop),
                               {&producer, [&producer, icon = Ref(icon)] { Collect(producer, icon); }});
}

}

void FactoryBubbleCreator::Init() {
    for (auto* event : {&EntityProducer::OnReady, &EntityProducer::OnIdle, &EntityProducer::OnCollect,
                        &EntityProducer::OnStart, &EntityProducer::OnBonusEnd})
        event->AddOnce<&ValidateBubbles>();
}

void FactoryBubbleCreator::ValidateBubbles(EntityProducer& producer) {
    BubbleNode* anchor = ProductBubbles::BuildingAnchor(producer);
    if (!anchor) return;
    std::vector<Sprite*> icons = ProductBubbles::Icons(producer);
    if (BubbleGroup* shown = anchor->GroupFind(ProductBubbles::GroupKey)) RemoveStaleBubbles(*shown, icons);
    if (icons.empty()) return;

    BubbleGroup& group = *anchor->GroupAdd(ProductBubbles::GroupKey, 0, /*recreateIfExists*/ false);
    for (Sprite* icon : icons) AddBubble(group, producer, icon);
}
