#pragma once

#include "engine/scene/Component.h"
#include "world/map/IClickable.h"

namespace Engine {
class Animator;
}
class Train;

// One carriage of a train. Its animators have the numbers "Speed" and "Count", which tells whether somebody sits
// inside, and the triggers "Move", "Add" and "Remove".
class Carriage : public Component, public IClickable {
    OBJECT(Carriage, Component)
public:
    Ref<Train> Owner;
    int Index = 0;
    std::vector<Ref<Animator>> Animators;

    void Moving();
    void Idle();
    void SetSpeed(float speed);
    // Somebody gets on, or off.
    void Load();
    void Unload();
    void OnTap() override;

private:
    int Passengers() const;
};
