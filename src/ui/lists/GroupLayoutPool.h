#pragma once

#include "engine/scene/Component.h"

// Makes elements for the row or column on its object, each behind the last, and keeps those that are taken away for
// the next time. A GUIList keeps its entries' places instead.
class GroupLayoutPool : public Component {
    OBJECT(GroupLayoutPool, Component)
public:
    // The shown one at that place, left as it is. Where there is none, with `recreate`, one more at the end, however
    // far past that the place is.
    SceneObject* getElement(int index, bool recreate = false, bool active = true);
    virtual SceneObject& InstantiateElement(bool active);
    void DestroyElement(SceneObject& element);
    void Clear();

    const std::vector<Ref<SceneObject>>& ActiveElements() const { return activeElements; }

    void OnLoaded() override;

private:
    SceneObject& TakeOrMake();

    Ref<SceneObject> elementPrefab;  // a template's name; or a child of the pool, which is also its first element
    std::vector<Ref<SceneObject>> pool, activeElements;
};
