/*
 * Maps icons to sprites in a settings asset that is reached as a singleton and read when first
 * needed.
 */
#pragma once

#include "core/Icons.h"
#include "core/data/CustomEnumDictionary.h"
#include "core/data/DataAssetInstance.h"

namespace Engine {
class Sprite;
}

class IconManager : public DataAssetInstance<IconManager> {
    OBJECT(IconManager, Object)
public:
    // Null for an icon without a picture.
    static Sprite* Get(const Icons& icon);

private:
    CustomEnumDictionary<Icons, Sprite> Sprites;
};
