#pragma once

#include "engine/scene/Component.h"

// Leads many objects from one arrangement to another. Being enabled puts them back into the first.
class BatchAnimatorBase : public Component {
    OBJECT(BatchAnimatorBase, Component)
public:
    // The routine that does it, where it takes one.
    virtual RoutineHandle Show() = 0;
    virtual std::span<const Ref<SceneObject>> GetTargets() const { return {}; }

protected:
    // Shows it with a pop, seen and heard.
    static void Reveal(SceneObject& target);
};
