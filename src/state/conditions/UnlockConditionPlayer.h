#pragma once

#include "core/UnlockCondition.h"

class Player;

// The base of locks that depend on a player.
class UnlockConditionPlayer : public UnlockCondition {
    OBJECT(UnlockConditionPlayer, UnlockCondition)
public:
    Player* Owner() const;

    using UnlockCondition::Init;
    // Whether it is met for that player, or for the local one. Where there is no condition, it is.
    bool Init(Player* player);
    static bool Init(UnlockConditionPlayer* condition, Player* player) { return !condition || condition->Init(player); }
    void Unsubscribe() override { owner = nullptr; }

protected:
    bool CheckUnlocked(bool) override { return true; }

private:
    Ref<Player> owner;
};
