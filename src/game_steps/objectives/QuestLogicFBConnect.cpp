/*
 * Completes once the player is logged in to Facebook: immediately if he is when the objective
 * starts, otherwise at a login that succeeds. A failed login changes nothing, and the listener
 * stays for the next try.
 */
#include "game_steps/objectives/QuestLogicFBConnect.h"

#include "core/ExIcons.h"
#include "core/language/Language.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "online/social/SocialManager.h"
#include "ui/requests/GUIController.h"

FIELDS(QuestLogicFBConnect)
CONSTANTS(QuestLogicFBConnect, Name, Description)

void QuestLogicFBConnect::OnObjectiveStart() {
    // Asked before listening, since a player who is logged in already may cause no further login
    // event.
    if (SocialManager::facebookLoggedIn()) return Complete();
    Listen<&QuestLogicFBConnect::OnLogin>(SocialManager::OnLogin);
}

void QuestLogicFBConnect::OnLogin(bool succeeded, SocialWrapper*) {
    if (!succeeded) return;
    OnProgressUpdate();
    Complete();
}

std::optional<QuestActions::Objective> QuestLogicFBConnect::GetObjectivesInfo() {
    // Read from the present login state and not from a stored flag.
    return QuestActions::Objective(this, Language::Get("QuestFBConnect"), ExIcons::GetSprite(Icons::facebook),
                                   SocialManager::facebookLoggedIn());
}

void QuestLogicFBConnect::Show() { GUIController::ShowFBConnect(); }
