#pragma once

#include "engine/scene/Component.h"

class Player;

// After a load it enlarges, for free, whatever storage holds far more than it has room for.
class StorageChecker : public Component {
    OBJECT(StorageChecker, Component)
public:
    void OnWake() override;

private:
    void Check(Player& player, bool isFirstLoad);
};
