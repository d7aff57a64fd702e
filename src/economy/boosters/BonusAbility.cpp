/*
 * Registers the bonus's three authored fields and hands out its icon.
 */
#include "economy/boosters/BonusAbility.h"

#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"

FIELDS(BonusAbility, icon, title, infoText)

Sprite* BonusAbility::Icon() const { return icon; }
