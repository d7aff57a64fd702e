/*
 * Keeps one block on opening windows, shared by all steps of this class through static state. Each
 * run lifts the previous block first, then hooks a refusal into the CanOpen of each window it
 * finds.
 */
#include "game_steps/interface/TutorialActionBlockWindow.h"

#include "engine/object/Fields.h"
#include "quests/steps/Tutorial.h"
#include "ui/windows/WindowBase.h"
#include "ui_widgets/messages/SoaringText.h"

FIELDS(TutorialActionBlockWindow, Types, BlockText)
CONSTANTS(TutorialActionBlockWindow, Name)

void TutorialActionBlockWindow::Begin() {
    Lift();
    BlockOwner = Types.empty() ? nullptr : Root();
    BlockMessage = Types.empty() ? StringLocale() : BlockText;
    for (const TypeSerialized& type : Types)
        if (WindowBase* window = type ? WindowBase::FindElement(*type.Type()) : nullptr) {
            wnds.push_back(window);
            window->CanOpen.AddOnce<&Refuse>();
        }
    if (auto* tutorial = dynamic_cast<Tutorial*>(BlockOwner.Get()))
        tutorial->Undo().Add(StaticType(), [id = BlockOwner.Id()] {
            // A later step may have replaced the block by then: the undo of owner 7 leaves one
            // held by owner 9 alone.
            if (BlockOwner.Id() == id) Lift();
        });
    Complete();
}

void TutorialActionBlockWindow::Lift() {
    // The shared list is emptied before the hooks go, so a second lift finds nothing to do.
    for (WindowBase* window : std::exchange(wnds, {}))
        if (window) window->CanOpen.Remove<&Refuse>();
}

bool TutorialActionBlockWindow::Refuse() {
    if (BlockMessage.IsAssigned()) SoaringText::Show(BlockMessage.Text());
    return false;
}
