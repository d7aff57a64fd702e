#pragma once

#include "camera/bubbles/BubbleGroup.h"
#include "camera/bubbles/BubbleIcon.h"

namespace ExBubbleIcon {

// Adds a bubble with that picture. Null without a group, and when the type's template is no icon bubble.
inline BubbleIcon* Icon(BubbleGroup* group, Sprite* icon, const BubbleType& type = BubbleType::Icon) {
    BubbleIcon* bubble = group ? group->AddPrefab<BubbleIcon>(type) : nullptr;
    return bubble ? bubble->Init(icon) : nullptr;
}

}
