#pragma once

#include "engine/scene/Component.h"

// The base of the sheets on which stand-ins for services turn to the player. Like a real service's they cover the game
// and are none of its windows: no lesson blocks them, and nothing but the player closes them, also by the back key.
class StandInSheet : public Component {
    OBJECT(StandInSheet, Component)
public:
    virtual void Close() = 0;

protected:
    void Cover(SceneObject& sheet);
    void Uncover();

private:
    void CloseAtBackKey();

    Ref<SceneObject> cover;
};
