/*
 * Opens a lock when its owner, or the current player if it has none, reaches RequiredLevel. Init
 * decides at once and, while the level is short, listens for level-ups that lead to LookAgain.
 */
#include "economy/experience/UnlockConditionLevel.h"

#include "core/Messages.h"
#include "core/language/Language.h"
#include "economy/experience/PlayerExperience.h"
#include "engine/object/Fields.h"

FIELDS(UnlockConditionLevel, RequiredLevel)

static constexpr float messageSeconds = 1;

void UnlockConditionLevel::Init() {
    // Init may run again, so an earlier subscription ends first.
    heard.Stop();
    isUnlocked = IsReached();
    if (!isUnlocked) heard.To<&Self::LookAgain>(Player::OnLevelUp);
}

void UnlockConditionLevel::Unsubscribe() {
    heard.Stop();
    UnlockConditionPlayer::Unsubscribe();
}

bool UnlockConditionLevel::CheckUnlocked(bool showMessage) {
    if (!UnlockConditionPlayer::CheckUnlocked(showMessage)) return false;
    if (!showMessage) return IsReached();
    // No player can level up past the table's maximum, so naming the level would mislead him.
    if (RequiredLevel > PlayerExperience::Maxlevel()) Messages::ShowKey("coming_soon", messageSeconds);
    else if (!IsReached()) Messages::Show(Language::Get("Level_needed", RequiredLevel), messageSeconds);
    else return true;
    return false;
}

bool UnlockConditionLevel::IsReached() const {
    const Player* player = Owner() ? Owner() : Player::Current();
    return player && player->Level() >= RequiredLevel;
}

void UnlockConditionLevel::LookAgain() {
    if (!IsUnlocked()) return;
    // Listening ends before the unlock, so a level-up that it sets off doesn't lead back here.
    heard.Stop();
    TryUnlock();
}
