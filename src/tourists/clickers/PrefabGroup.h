#pragma once

#include "tourists/clickers/ClickerGroup.h"

namespace Engine {
class SceneObject;
class Sprite;
}
class ClickerObject;

// One look of a group: a template of its own, or a picture for the manager's default one.
class ClickerObjectInfo : public Engine::Object {
    OBJECT(ClickerObjectInfo, Engine::Object)
public:
    enum class Mode { Item, Object };

    Mode ObjectMode = Mode::Item;  // a note for whoever reads the data
    Ref<SceneObject> Object;
    Ref<Sprite> Icon;

    // None when the object is missing, or no collectable.
    ClickerObject* Template() const;
};
ENUM(ClickerObjectInfo::Mode, Item, Object)

// Its members are pooled objects, which spawn areas place. They aren't saved.
class PrefabGroup : public ClickerGroupOf<Owned<ClickerObjectInfo>> {
    OBJECT(PrefabGroup, ClickerGroup)
};
