/*
 * Hands its key to the bubble controller and completes at once; the choice isn't undone here.
 */
#include "game_steps/pointers/QuestActionUIBubblePosition.h"

#include "engine/object/Fields.h"
#include "engine/system/Strings.h"
#include "ui_widgets/guide/UIBubbleController.h"

FIELDS(QuestActionUIBubblePosition, key)
CONSTANTS(QuestActionUIBubblePosition, Name)

std::string QuestActionUIBubblePosition::Autoname() const {
    // The label treats a key of nothing but blanks like an empty one.
    return Base::Autoname() + ": " + (Trim(key).empty() ? "Default Position" : key);
}

void QuestActionUIBubblePosition::Begin() {
    UIBubbleController::SetPositionKey(key);
    Complete();
}
