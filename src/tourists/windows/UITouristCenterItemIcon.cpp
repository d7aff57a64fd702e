/*
 * Shows one wish as a sprite, greyed once seen.
 */
#include "tourists/windows/UITouristCenterItemIcon.h"

#include "engine/draw/Material.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/ui/Image.h"
#include "presentation/switching/Materials.h"
#include "presentation/switching/ModeSwitcher.h"

FIELDS(UITouristCenterItemIcon, icon, modes)

void UITouristCenterItemIcon::Init(Sprite* sprite, Mode mode) {
    GUIItem::Init();
    // Kept from the first Init only: after a Seen wish the image holds the grayscale material, and
    // a reused icon could not return.
    if (!defaultMaterial) defaultMaterial = &icon->GetMaterial();
    icon->SetSprite(sprite);
    modes->SetMode(mode);
    icon->SetMaterial(mode == Mode::Seen ? Materials::Get(MaterialType::Grayscale) : defaultMaterial.Get());
}
