#include "economy/experience/UnlockConditionLevel.h"

#include "core/Messages.h"
#include "core/language/Language.h"
#include "economy/experience/PlayerExperience.h"
#include "engine/object/Fields.h"

FIELDS(UnlockConditionLevel, RequiredLevel)

static constexpr float messageSeconds = 1;

void UnlockConditionLevel::Init() {
    isUnlocked = IsReached();
    if (isUnlocked) Player::OnLevelUp.Remove<&UnlockConditionLevel::OnLevelUp>(this);
    else Player::OnLevelUp.AddOnce<&UnlockConditionLevel::OnLevelUp>(this);
}

void UnlockConditionLevel::Unsubscribe() {
    Player::OnLevelUp.Remove<&UnlockConditionLevel::OnLevelUp>(this);
    UnlockConditionPlayer::Unsubscribe();
}

bool UnlockConditionLevel::CheckUnlocked(bool showMessage) {
    if (!UnlockConditionPlayer::CheckUnlocked(showMessage)) return false;
    if (!showMessage) return IsReached();
    if (RequiredLevel > PlayerExperience::Maxlevel()) Messages::Show(Language::Get("coming_soon"), messageSeconds);
    else if (!IsReached()) Messages::Show(Language::Get("Level_needed", RequiredLevel), messageSeconds);
    else return true;
    return false;
}

bool UnlockConditionLevel::IsReached() const {
    const Player* player = Owner() ? Owner() : Player::Current();
    return player && player->Level() >= RequiredLevel;
}

void UnlockConditionLevel::OnLevelUp() {
    if (!IsReached()) return;
    Player::OnLevelUp.Remove<&UnlockConditionLevel::OnLevelUp>(this);
    TryUnlock();
}
