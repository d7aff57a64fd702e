#pragma once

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

private:
    bool IsReached() const;
    void OnLevelUp();
};
