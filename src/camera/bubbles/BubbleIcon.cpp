/*
 * Gives a bubble its sprite, and a material to match the mode, on a sprite renderer, a GUI image
 * or both. Set also shows the bubble, while GetSprite reads from the renderer first.
 */
#include "camera/bubbles/BubbleIcon.h"

#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"
#include "engine/ui/Image.h"
#include "presentation/Painted.h"
#include "presentation/switching/Materials.h"

FIELDS(BubbleIcon, icon, iconGui)

void BubbleIcon::Set(Sprite* sprite, SpriteMode mode) {
    for (Painted picture : {Painted::Of(icon), Painted::Of(iconGui)}) {
        if (!picture) continue;
        picture.SetSprite(sprite);
        picture.SetMaterial(Materials::Swap(picture.GetMaterial(), mode));
    }
    Show();
}

BubbleIcon* BubbleIcon::Init(Sprite* sprite, SpriteMode mode) {
    Set(sprite, mode);
    return this;
}

Sprite* BubbleIcon::GetSprite() const { return Painted::Of(Picture()).GetSprite(); }

void BubbleIcon::SetRotation(float degrees) {
    // A tilt of 30 turns the bubble by -30 and its picture back by 30, so the picture stays
    // upright. A picture on the bubble's own object is left out, or it would undo the tilt.
    GetObject().SetLocalEuler({0, 0, -degrees});
    if (Component* picture = Picture(); picture && &picture->GetObject() != &GetObject())
        picture->GetObject().SetLocalEuler({0, 0, degrees});
}

Component* BubbleIcon::Picture() const {
    if (icon) return icon;
    return iconGui;
}
