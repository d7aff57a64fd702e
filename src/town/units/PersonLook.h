#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Sprite;
class SpriteRenderer;
}

// Dresses the parts of the template "characters/Person", so that a kind of person names only what is its own.
class PersonLook : public Component {
    OBJECT(PersonLook, Component)
public:
    void OnLoaded() override;

private:
    Ref<Sprite> head, hat;
    Color skin, top, bottom;
    bool wearsDress = false;

    Ref<SpriteRenderer> headPart, hatPart;
    Ref<SceneObject> shirt, dress;
    std::vector<Ref<SpriteRenderer>> skinParts, topParts, bottomParts;
};
