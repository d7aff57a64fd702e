#include "state/conditions/UnlockConditionPlayer.h"

#include "engine/object/Fields.h"
#include "state/player/Player.h"

FIELDS(UnlockConditionPlayer)

Player* UnlockConditionPlayer::Owner() const { return owner; }

bool UnlockConditionPlayer::Init(Player* player) {
    owner = player ? player : Player::Current();
    isUnlocked = false;  // what was found for another profile says nothing about this one
    Init();
    return IsUnlocked();
}
