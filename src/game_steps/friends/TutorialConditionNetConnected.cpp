/*
 * Finds out whether the network is reachable by one web request, and falls back on events when
 * that fails or no address is set. The listeners are added only then, and the request isn't
 * repeated.
 */
#include "game_steps/friends/TutorialConditionNetConnected.h"

#include "engine/object/Fields.h"
#include "engine/web/WebRequest.h"
#include "online/network/ServerAddresses.h"
#include "online/social/SocialManager.h"

FIELDS(TutorialConditionNetConnected)
CONSTANTS(TutorialConditionNetConnected, Name)

Routine TutorialConditionNetConnected::Ask() {
    if (std::string address = ServerAddresses::Of(WebService::Connectivity); !address.empty()) {
        WebRequest answer = co_await WebRequest::Get(address);
        if (!answer.IsNetworkError()) {
            Complete();
            co_return;
        }
    }
    Listen<&Self::OnLogin>(SocialManager::OnLogin);
    Listen<&Self::OnPlayerLoaded>(Player::OnLoaded);
}

void TutorialConditionNetConnected::OnLogin(bool succeeded, SocialWrapper*) {
    if (succeeded) Complete();
}

void TutorialConditionNetConnected::OnPlayerLoaded(Player& player, bool) {
    // A load of the current player's own farm doesn't count.
    if (!Player::IsCurrent(&player)) Complete();
}
