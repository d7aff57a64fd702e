/*
 * Puts an icon or a custom bubble on the targets' bubble nodes, or removes it, and completes
 * without waiting for its time to run out.
 */
#include "game_steps/interface/TutorialActionShowBubble.h"

#include "camera/bubbles/BubbleNode.h"
#include "camera/bubbles/ExBubbleIcon.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "game_steps/visuals/TargetObjects.h"

FIELDS(TutorialActionShowBubble, FirstTargetOnly, Time, Icon, CustomBubble)
CONSTANTS(TutorialActionShowBubble, Name)

void TutorialActionShowBubble::Begin() {
    for (SceneObject* object : TargetObjects(*this)) {
        ApplyTo(*object);
        // Stops even when the first object has no bubble node; no other is tried in its place.
        if (FirstTargetOnly) break;
    }
    Complete();
}

void TutorialActionShowBubble::ApplyTo(SceneObject& object) const {
    BubbleNode* anchor = Bubbles::GetBubbleNode(&object);
    if (!anchor) return;
    if (!CustomBubble && !Icon) {
        anchor->GroupRemove(GroupKey);
        return anchor->UpdateHidden();
    }
    anchor->SetHidden(false);
    BubbleGroup* group = anchor->GroupAdd(GroupKey);
    // A custom bubble takes the icon only if it is a BubbleIcon; any other kind appears as its
    // template made it.
    if (!CustomBubble) ExBubbleIcon::Icon(group, Icon);
    else if (auto* picture = dynamic_cast<BubbleIcon*>(group->AddPrefab(CustomBubble.Get())); picture && Icon)
        picture->Set(Icon);
    if (Time > 0) anchor->GroupRemove(group, Time);
}
