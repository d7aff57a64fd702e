/*
 * Shorthand for an icon's sprite from IconManager, which may be null.
 */
#pragma once

#include "core/IconManager.h"

namespace ExIcons {

inline Sprite* GetSprite(const Icons& icon) { return IconManager::Get(icon); }

}
