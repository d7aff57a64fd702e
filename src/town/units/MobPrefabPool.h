#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/Spawned.h"

// Shows a character in a window, at its own object. All holders share their hidden copies.
class MobPrefabPool : public Component {
    OBJECT(MobPrefabPool, Component)
public:
    // A copy of the template takes the place of the one shown. For no template that one stays, and the answer is none.
    SceneObject* Init(const SceneObject* character);
    void Deinit();
    SceneObject* CurrentPrefab() const { return current; }

private:
    Spawned<> current;
};
