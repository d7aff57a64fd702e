/*
 * Keeps one frame either at the place it had on waking or on a slot of the window shown last. Each
 * event ends in SetPosition, which works the place out afresh from uiBubbleController.
 */
#include "ui_widgets/guide/BubbleTargetViewController.h"

#include "core/time/Delay.h"
#include "engine/object/Fields.h"
#include "engine/ui/Frame.h"
#include "ui_widgets/guide/UIBubbleController.h"

FIELDS(BubbleTargetViewController, bubble, companions)

// By anchors and not by places in the world, which hold only until a window has slid in or the screen is turned.
BubbleTargetViewController::Place BubbleTargetViewController::Place::Of(const Frame& frame) {
    return {frame.GetAnchors(), frame.Pivot(), frame.AnchoredPosition(), frame.SizeDelta()};
}

void BubbleTargetViewController::Place::Put(Frame& frame) const {
    frame.SetAnchors(anchors);
    frame.SetPivot(pivot);
    frame.SetAnchoredPosition(position);
    frame.SetSizeDelta(size);
}

void BubbleTargetViewController::OnWake() {
    // Read before the frame is first moved, since it is the only record of the way home.
    home = Place::Of(*bubble);
    UIBubbleController::ShowUIWithBubble.Add<&BubbleTargetViewController::OnScreenShown>(this);
    UIBubbleController::CloseUIWithBubble.Add<&BubbleTargetViewController::OnScreenHidden>(this);
    UIBubbleController::ChangeBubblePosition.Add<&BubbleTargetViewController::SetPosition>(this);
}

void BubbleTargetViewController::OnScreenShown(UIBubbleController& controller) {
    uiBubbleController = &controller;
    // The delayed call reads uiBubbleController when it runs, so a window hidden in the meantime
    // leaves the frame at home.
    Delay::Call({this, [this] { SetPosition(); }});
}

void BubbleTargetViewController::OnScreenHidden() {
    uiBubbleController = nullptr;
    SetPosition();
}

void BubbleTargetViewController::SetPosition() {
    if (!bubble) return;
    const Frame* slot = uiBubbleController ? uiBubbleController->GetBubbleTarget() : nullptr;
    (slot ? Place::Of(*slot) : home).Put(*bubble);
    for (SceneObject* companion : companions)
        if (companion) companion->SetActive(!slot);
}
