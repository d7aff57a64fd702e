/*
 * Takes the required level from Player before the base initialises, and keeps the condition locked
 * while the social service is off.
 */
#include "online/social/UnlockConditionSocial.h"

#include "engine/object/Fields.h"
#include "online/social/SocialManager.h"

FIELDS(UnlockConditionSocial)

void UnlockConditionSocial::Init() {
    RequiredLevel = Player::FBLevel();
    Base::Init();
    isUnlocked = isUnlocked && SocialManager::IsServiceOn();
}

bool UnlockConditionSocial::CheckUnlocked(bool showMessage) {
    // Without the service the base isn't asked, whatever showMessage says.
    return SocialManager::IsServiceOn() && Base::CheckUnlocked(showMessage);
}
