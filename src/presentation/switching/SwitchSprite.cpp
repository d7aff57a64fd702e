/*
 * Sets a target's picture, and makes default entries holding the picture each target has at that
 * moment, one for each target however many entries name it.
 */
#include "presentation/switching/SwitchSprite.h"

#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "presentation/Painted.h"

FIELDS(SwitchSprite, Image, Sprite)

void SwitchSprite::Apply(const Component&, bool) { Painted::Of(Image).SetSprite(Sprite); }

SwitchData::List SwitchSprite::GetDefaults(std::span<const SwitchData* const> allData) const {
    return GenerateDefaults(allData, &SwitchSprite::Image,
                            [](SwitchSprite& entry) { entry.Sprite = Painted::Of(entry.Image).GetSprite(); });
}
