#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/Spawned.h"

// Shows a character in a window, at its own object. All holders share their hidden copies.
class MobPrefabPool : public Component {
    OBJECT(MobPrefabPool, Component)
public:
    // A copy of the template takes the place of the one shown. For no template that one stays, and the answer is none.
    SceneObject* Init(const SceneObject* character) { return Init(character, firstAnimation); }
    // A character that hasn't that animation plays its usual one.
    SceneObject* Init(const SceneObject* character, std::string_view animation);
    void Deinit();
    SceneObject* CurrentPrefab() const { return current; }
    SceneObject* PrefabDefault() const { return prefabDefault; }

    void OnEnable() override { PlayAnimation(); }

private:
    void PlayAnimation();

    Ref<SceneObject> prefabDefault;  // for a window that is given no character
    std::string firstAnimation;

    std::string currentAnimation;
    Spawned<> current;
};
