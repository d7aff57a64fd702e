#pragma once

#include "engine/scene/Component.h"
#include "side_features/interiors/SlotEffects.h"

namespace Engine {
class Frame;
class Image;
class Sprite;
}
struct ItemPart;

// How an item is shown: as it is, or as a change that is only looked at.
enum class ItemDisplayMode : uint8_t { normal, cleanPreview, buildPreview };
ENUM(ItemDisplayMode, normal, cleanPreview, buildPreview)

// One piece of a room's picture.
class InteriorViewSlot : public Component {
    OBJECT(InteriorViewSlot, Component)
public:
    // Hidden, below the root, where positions count from the lower left corner.
    virtual void Init(SceneObject& root);
    // Without a sprite it is hidden.
    virtual void SetPart(Sprite* sprite, const ItemPart& part, ItemDisplayMode mode,
                         const SlotEffects::AppearEffect* appearEffect);
    void DisablePart();

protected:
    Ref<Image> image;
    Ref<Frame> rectTransform;
};
