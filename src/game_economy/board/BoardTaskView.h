#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Sprite;
class SpriteRenderer;
}

// The picture of one order, on the view of the building that offers it.
class BoardTaskView : public Component {
    OBJECT(BoardTaskView, Component)
public:
    // Whichever is set last shows; false is the picture of an order that can't be filled yet.
    void SetReady(bool value) { Show(value ? ready : empty); }
    void SetDeleted(bool value) { Show(value ? deleted : empty); }

private:
    void Show(Sprite* picture);

    Ref<SpriteRenderer> list;
    Ref<Sprite> empty, ready, deleted;
};
