/*
 * Changes the player's items in one of three ways and completes in the same call. Begin first
 * looks for a scene object from which the change is shown to come, then adds the list as it is,
 * evens out the difference to the wanted counts, or takes away what is there.
 */
#include "game_steps/economy/TutorialActionGiveItem.h"

#include "camera/bubbles/BubbleGroup.h"
#include "camera/bubbles/BubbleNode.h"
#include "camera/bubbles/Bubbles.h"
#include "engine/object/Fields.h"
#include "state/entities/EntityBase.h"
#include "state/items/PlayerItems.h"

FIELDS(TutorialActionGiveItem, mode, Items, Display, FromBubble)
CONSTANTS(TutorialActionGiveItem, Name)

static SceneObject* BubbleOf(const EntityBase& entity) {
    BubbleNode* node = entity.GetBubbleNode();
    // The icon's group comes first, then the bubble's node, and an entity without a bubble node
    // stands in with its own view.
    if (BubbleGroup* icon = Bubbles::Get(node, "_icon")) return &icon->GetObject();
    return node ? &node->GetObject() : entity.ViewGameObject();
}

SceneObject* TutorialActionGiveItem::Source() {
    // Entities go before interface targets, and one without a view is passed over.
    for (const EntityBase* target : Targets())
        if (target && target->ViewObject()) return FromBubble ? BubbleOf(*target) : target->ViewGameObject();
    for (SceneObject* target : UITargets())
        if (target) return target;
    return nullptr;
}

void TutorialActionGiveItem::Begin() {
    SceneObject* source = Source();
    if (mode == ItemMode::Add) PlayerItems::Current()->AddItems(Items, source, ProcessMethod::NoCheck, Display);
    else if (mode == ItemMode::Set) Set(source);
    else if (mode == ItemMode::Remove) Remove(source);
    Complete();
}

void TutorialActionGiveItem::Set(SceneObject* source) const {
    PlayerItems& items = *PlayerItems::Current();
    for (const Item& item : Items) {
        if (!item) continue;
        // With 10 wanted and 4 held, 6 are added; with 13 held the lack is -3, and 3 are removed.
        const double lack = item.Count() - items.ItemCount(item.Id());
        if (lack < 0) items.RemoveItem(item.Id(), -lack, source, Display);
        else if (lack > 0) items.AddItem(item.Id(), lack, source, ProcessMethod::NoCheck, Display);
    }
}

void TutorialActionGiveItem::Remove(SceneObject* source) const {
    PlayerItems& items = *PlayerItems::Current();
    ItemList taken;
    // No more is taken than he holds: 5 asked for with 3 held takes 3.
    for (const Item& item : Items)
        if (item) taken.emplace_back(item.Id(), std::min(item.Count(), items.ItemCount(item.Id())));

    // Hidden is neither shown nor told to those who wait for the change to be shown.
    const bool isHidden = Display == DisplayType::Hidden;
    // The result of EffectDelayEnd is dropped below, so what was held back is not handed on to be
    // executed.
    if (isHidden) PlayerItems::EffectDelayBegin();
    items.RemoveItems(taken, source, DisplayType::Normal);
    if (isHidden) PlayerItems::EffectDelayEnd();
}
