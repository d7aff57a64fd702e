/*
 * Fills in what the base class leaves open for collecting: a target is served once its queue holds
 * no drop, claimed drops trigger the check, and the arrow points at the product.
 */
#include "game_steps/guided/TutorialPrefabJobCollect.h"

#include "camera/bubbles/BubbleNode.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/object/Fields.h"
#include "quests/steps/TutorialBase.h"
#include "state/entities/EntityBase.h"
#include "state/items/ItemData.h"
#include "ui/pointers/FloatingGUI.h"

FIELDS(TutorialPrefabJobCollect, arrowDirection, arrowRotation)
CONSTANTS(TutorialPrefabJobCollect, Name)

bool TutorialPrefabJobCollect::CheckComplete(ComponentJobQueueData& queue) { return !queue.GotDrop(); }

void TutorialPrefabJobCollect::Subscribe() {
    Item = nullptr;  // what is dragged out of a window is the basket
    Listen<&Self::OnAction>(ComponentJobQueueData::OnGlobalDropsClaimed);
}

TutorialStage& TutorialPrefabJobCollect::ShowTapArrow() {
    // Looked up when the stage runs, not when it is added, so a repeat points at whichever target
    // is first by then.
    return AddAction([this] { PointAtProduct(); });
}

void TutorialPrefabJobCollect::PointAtProduct() {
    // Hidden first, so no earlier arrow stays when there is no producer left.
    FloatingGUI::Hide(Root());
    EntityBase* producer = Targets().empty() ? nullptr : Targets().front().Get();
    if (!producer) return;
    BubbleNode* bubbles = producer->GetBubbleNode();
    if (bubbles && bubbles->Count() > 0)
        FloatingGUI::ArrowShow(Root(), &bubbles->GetObject(), arrowDirection, arrowRotation);
    else FloatingGUI::ArrowShow(Root(), producer, arrowDirection, arrowRotation);
}
