#pragma once

#include "core/data/CustomEnum.h"

// Names a template of the bubble service.
struct BubbleType : CustomEnum<BubbleType, int> {
    using CustomEnum::CustomEnum;
    static const BubbleType Icon, Button, Zzz, Smile, Drop, Clock, Animal, QuestNote;
};
