#pragma once

#include "tourists/clickers/ClickerObject.h"

namespace Engine {
class Animator;
}
class Unit;

// A collectable that walks. Spawned on the player's land it roams all of that; elsewhere it keeps to its box.
// Its animator has the truth values "IsHungry" and "MoveAlways", and the trigger "Move".
class ClickerObjectAnimal : public ClickerObject {
    OBJECT(ClickerObjectAnimal, ClickerObject)
public:
    std::string AnimationName = "Click";  // the state with which it answers the tap

protected:
    void OnObjectCreated() override;
    void OnInit() override;
    void OnCollected() override;

private:
    bool IsSpawnedOnLand() const;

    Ref<Unit> animal;  // else the first at or below its object

    Ref<Animator> animator;
};
