#pragma once

#include "game_economy/mine/UIMineItem.h"

namespace Engine {
class Animator;
}

// An ore that opens like a chest when it is collected; what was inside then flies to the counter.
class UIMineChest : public UIMineItem {
    OBJECT(UIMineChest, UIMineItem)
protected:
    Routine PlayGatherAnimator(Ref<ResourceIndicator> counter) override;

private:
    Ref<Animator> Anim;  // has the state "open"
    Ref<UIMineItem> InsidesPrefab;
};
