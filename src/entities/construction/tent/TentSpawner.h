#pragma once

#include "engine/scene/Component.h"

class AnimatorEventReciever;

namespace Tent {

class TentViewController;

// Puts a tent over an entity that keeps its own view meanwhile, as during a repair.
class TentSpawner : public Component {
    OBJECT(TentSpawner, Component)
public:
    Vector3 size;  // of the next tent
    // The events of the tent's clips, by name.
    Event<const std::string&> onAnimatorEvent;

    // None without a tent.
    AnimatorEventReciever* EventReciever() const;

    // In place of the one that stands.
    void MakeTent() { Resize(); }
    void Resize();
    void CompleteTent();
    // It opens, and is taken down when that has played.
    void FinishTent();
    void Clean();

private:
    void Relay(const std::string& name) { onAnimatorEvent(name); }

    Ref<TentViewController> tentPrefab;
    Ref<SceneObject> tentContainer;  // holds nothing but the tent

    Ref<TentViewController> currentPrefabClone;
};

}
