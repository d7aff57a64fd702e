#pragma once

#include "tourists/clickers/ClickerObject.h"

namespace Engine {
class Sprite;
class SpriteRenderer;
}

// A collectable that is only its member's picture, and pops at once.
class ClickerObjectIcon : public ClickerObject {
    OBJECT(ClickerObjectIcon, ClickerObject)
public:
    void Reset() override;
    void OnDespawned() override;

protected:
    void OnObjectCreated() override;
    void OnInit() override;
    void OnCollected() override;

private:
    Ref<SpriteRenderer> image;  // else the first at or below its object

    Ref<Sprite> wokeShowing;
};
