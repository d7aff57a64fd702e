/*
 * Adds one object to the interface targets for each entity target with a bubble node: that of the
 * TargetBubble group if the node has it, else the node's own.
 */
#include "game_steps/targets/TutorialActionSelectBubbleNode.h"

#include "camera/bubbles/BubbleNode.h"
#include "camera/bubbles/Bubbles.h"
#include "engine/object/Fields.h"
#include "state/entities/EntityBase.h"

FIELDS(TutorialActionSelectBubbleNode, AutoClearTargets, TargetBubble)
CONSTANTS(TutorialActionSelectBubbleNode, Name)

void TutorialActionSelectBubbleNode::Begin() {
    if (AutoClearTargets) UITargets().clear();
    for (const EntityBase* entity : Targets()) {
        BubbleNode* anchor = entity ? entity->GetBubbleNode() : nullptr;
        if (!anchor) continue;
        BubbleGroup* group = TargetBubble.empty() ? nullptr : Bubbles::Get(anchor, TargetBubble);
        UITargets().push_back(group ? &group->GetObject() : &anchor->GetObject());
    }
    // Has to wait until here, as the loop reads this list.
    if (AutoClearTargets) Targets().clear();
    Complete();
}
