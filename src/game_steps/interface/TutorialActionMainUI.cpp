/*
 * Hides or shows interface parts in the root script's name, and completes even without a root.
 * Hiding registers an undo that resets them; showing removes only an entry keyed by this same
 * step.
 */
#include "game_steps/interface/TutorialActionMainUI.h"

#include "engine/object/Fields.h"
#include "quests/steps/TutorialBase.h"
#include "ui/windows/GUIManager.h"

FIELDS(TutorialActionMainUI, Show, Parts)
CONSTANTS(TutorialActionMainUI, Name)

void TutorialActionMainUI::Begin() {
    if (Ref<TutorialBase> root = Root()) {
        if (Show) {
            root->Undo().Remove(this);
            GUIManager::UIShowAll(root, Parts);
        } else {
            root->Undo().Add(this, [root] { GUIManager::UIReset(root); });
            GUIManager::UIHideAll(root, Parts);
        }
    }
    Complete();
}
