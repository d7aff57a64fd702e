#include "entities/producers/IdleBubbleView.h"

#include "camera/bubbles/BubbleNode.h"
#include "camera/bubbles/ExBubbleIcon.h"
#include "engine/object/Fields.h"
#include "state/entities/EntityBase.h"

FIELDS(IdleBubbleView, FreeBubbleType)

// Below all others: a view that appears at work has the bubbles of its products before this group is added.
static constexpr int IdlePriority = -1;

void IdleBubbleView::AddFreeBubble(const EntityBase& entity, Sprite* icon) {
    BubbleNode* anchor = entity.GetBubbleNode();
    if (!anchor) return;
    BubbleGroup* group = anchor->GroupAdd(FreeBubbleType, IdlePriority);
    freeBubble = icon ? ExBubbleIcon::Icon(group, icon, FreeBubbleType) : group->AddPrefab(FreeBubbleType);
    group->OnShow.AddOnce<&IdleBubbleView::CheckState>(this);
    // Until the first check: a view that appears at work would else show the bubble leaving.
    if (freeBubble) freeBubble->GetObject().SetActive(false);
}

void IdleBubbleView::ShowFreeBubble(bool show) {
    if (!freeBubble) return;
    if (show) freeBubble->Show();
    else freeBubble->Hide();
}
