#pragma once

#include "core/collections/FloatPair.h"
#include "tourists/clickers/ClickerObject.h"

namespace Engine {
class Animator;
}

// A collectable that fidgets while it waits, and answers the tap with an animation before it leaves.
class ClickerObjectAnimated : public ClickerObject {
    OBJECT(ClickerObjectAnimated, ClickerObject)
public:
    FloatPair AnimationChangeTimer{3, 5};  // seconds between two idle animations
    float DestroyTimeout = 1;              // seconds from the tap until it begins to leave
    // States of its animator; of a list, one is drawn each time.
    std::string SpawnAnims;
    std::vector<std::string> IdleAnims{"Idle"}, ClickAnims{"Click"};

    void Reset() override;

protected:
    void OnObjectCreated() override;
    void OnInit() override;
    void OnCollected() override;
    void OnObjectEnabled() override;
    void OnObjectDisabled() override;

private:
    Routine Idle();
    void PlayOneOf(const std::vector<std::string>& states);

    Ref<Animator> animationMachine;  // else the first at or below its object
};
