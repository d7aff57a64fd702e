/*
 * Holds what a section inherits unless it overrides it: the rule for saving, and a self-test that
 * just logs and returns false.
 */
#include "state/player/PlayerStoredBase.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "state/player/Player.h"

FIELDS(PlayerStoredBase)

Player* PlayerStoredBase::GetPlayer() const { return player; }

bool PlayerStoredBase::CanSave() const { return player && player == Player::Active(); }

bool PlayerStoredBase::SelfTest() {
    Log::Info(Format("{0} have no any test.", GetNameFull()));
    return false;
}
