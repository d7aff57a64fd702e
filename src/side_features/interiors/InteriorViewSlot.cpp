/*
 * Shows one sprite at the place and size that its part gives. Init must come first, as it sets the
 * image and frame that the other methods use without a check.
 */
#include "side_features/interiors/InteriorViewSlot.h"

#include "engine/object/Fields.h"
#include "engine/ui/Frame.h"
#include "engine/ui/Image.h"
#include "side_features/interiors/RoomData.h"

FIELDS(InteriorViewSlot)

void InteriorViewSlot::Init(SceneObject& root) {
    image = &GetObject().GetOrAddComponent<Image>();
    rectTransform = &Frame::Of(GetObject());
    GetObject().SetParent(&root, Keep::Local);
    rectTransform->SetAnchors({Vector2(0), Vector2(0)});
    GetObject().SetLocalPosition({});
    GetObject().SetLocalScale(Vector3(1));
    GetObject().SetActive(false);
}

// Mode and effect are ignored here; a derived slot acts on them.
void InteriorViewSlot::SetPart(Sprite* sprite, const ItemPart& part, ItemDisplayMode,
                               const SlotEffects::AppearEffect*) {
    GetObject().SetActive(sprite);
    if (!sprite) return;
    rectTransform->SetSize(part.size);
    rectTransform->SetAnchoredPosition(part.position);
    image->SetSprite(sprite);
}

void InteriorViewSlot::DisablePart() {
    // A derived slot may still be playing effects in turn, and that routine would go on driving
    // the piece.
    StopAllRoutines();
    image->SetSprite(nullptr);
    GetObject().SetActive(false);
}
