#pragma once

#include "engine/object/Listening.h"
#include "state/conditions/UnlockConditionPlayer.h"

// A lock that opens at a player level.
class UnlockConditionLevel : public UnlockConditionPlayer {
    OBJECT(UnlockConditionLevel, UnlockConditionPlayer)
public:
    int RequiredLevel = 1;

    using UnlockConditionPlayer::Init;
    void Init() override;
    void Unsubscribe() override;

protected:
    bool CheckUnlocked(bool showMessage) override;
    // For whatever may have unlocked it.
    void LookAgain();

    Listening heard{this};  // while it is locked

private:
    bool IsReached() const;
};
