/*
 * Announces when its window is shown or hidden, and picks the slot for the guide's panel by a key
 * that all instances share.
 */
#include "ui_widgets/guide/UIBubbleController.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "engine/system/Strings.h"
#include "engine/ui/Frame.h"

FIELDS(UIBubbleController::RectTarget, id, target)
FIELDS(UIBubbleController, rects)

void UIBubbleController::OnWake() {
    if (rects.empty()) Log::Error("There is no slot for the bubble", this);
    // The search gives the first slot with an id, so a later namesake is reported; GetBubbleTarget
    // can't choose it.
    for (auto slot = rects.begin(); slot != rects.end(); ++slot)
        if (std::ranges::find(rects, slot->id, &RectTarget::id) != slot)
            Log::Error(Format("The slot \"{0}\" is there twice", slot->id), this);
}

void UIBubbleController::SetPositionKey(std::string_view key) {
    positionKey = key;
    ChangeBubblePosition();
}

Frame* UIBubbleController::GetBubbleTarget() const {
    if (rects.empty()) return nullptr;
    // Trimming only decides whether there is a key; the comparison takes it as it stands.
    auto chosen = Trim(positionKey).empty() ? rects.end() : std::ranges::find(rects, positionKey, &RectTarget::id);
    return chosen == rects.end() ? rects.front().target : chosen->target;
}
