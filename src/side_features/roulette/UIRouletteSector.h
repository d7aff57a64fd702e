#pragma once

#include "engine/scene/Component.h"
#include "state/items/Item.h"

namespace Engine {
class Image;
class Text;
}
class LookDown;
class ModeSwitcher;

// One sector of a wheel, with its prize.
class UIRouletteSector : public Component {
    OBJECT(UIRouletteSector, Component)
public:
    enum class Modes { Off, On };

    void Init(const Item& item);
    const Item& MyItem() const { return myItem; }

    // The one sector that is lit, of all wheels.
    static UIRouletteSector* CurrentlySelected() { return currentlySelected; }
    static void SetCurrentlySelected(UIRouletteSector* value);

    // Of its rectangle, in the world.
    Vector3 Center() const;
    void UpdateLook();

private:
    void SetMode(Modes value);

    Ref<Image> icon;
    Ref<LookDown> lookDownLock;
    Ref<Text> text;
    Ref<ModeSwitcher> mode;  // its own, unless another is named

    Item myItem;
    static inline Ref<UIRouletteSector> currentlySelected;
};
