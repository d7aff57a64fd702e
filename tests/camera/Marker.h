#pragma once

#include "core/IObjectGetter.h"
#include "core/ISizeDefine.h"
#include "engine/scene/SceneObject.h"

// Something four units high whose scene object comes and goes, as an entity's does.
class Marker : public Object, public IObjectGetter, public ISizeDefine {
public:
    explicit Marker(SceneObject* view = nullptr) : view(view) {}
    SceneObject* GetGameObject() const override { return view; }
    Vector3 Size() const override { return {1, 4, 1}; }
    void SetView(SceneObject* value) {
        view = value;
        OnGameObjectChanged();
    }

private:
    Ref<SceneObject> view;
};
