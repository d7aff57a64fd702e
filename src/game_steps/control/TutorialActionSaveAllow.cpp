/*
 * Keeps one shared list of the scripts that forbid saving, and one veto on Player::CanSave for as
 * long as that list has entries.
 */
#include "game_steps/control/TutorialActionSaveAllow.h"

#include "engine/object/Fields.h"
#include "quests/steps/TutorialBase.h"
#include "state/player/Player.h"

FIELDS(TutorialActionSaveAllow, IsAllowed)
CONSTANTS(TutorialActionSaveAllow, Name)

void TutorialActionSaveAllow::Begin() {
    if (IsAllowed) Unlock(Root());
    else Lock(Root());
    Complete();
}

void TutorialActionSaveAllow::Lock(Ref<TutorialBase> root) {
    if (!root || std::count(users.begin(), users.end(), root)) return;
    // One handler serves all holders: a second script adds none, and only the last to leave
    // removes it.
    if (users.empty()) Player::CanSave.Add<&Veto>();
    users.push_back(root);
    // If a step has unlocked before this runs, the erase finds nothing and the veto stays as it
    // is.
    root->Undo().Add(StaticType(), [root] { Unlock(root); });
}

void TutorialActionSaveAllow::Unlock(Ref<TutorialBase> root) {
    if (std::erase(users, root) && users.empty()) Player::CanSave.Remove<&Veto>();
}

std::string TutorialActionSaveAllow::BlockTag() {
    std::string tag;
    for (const TutorialBase* root : users)
        if (root) tag += (tag.empty() ? "SaveAllowBlockers: " : ", ") + root->LogName();
    return tag;
}

std::string TutorialActionSaveAllow::Veto(bool& allowed) {
    allowed = false;
    return BlockTag();
}
