#pragma once

#include "core/data/CustomEnum.h"

// The icons that features share; IconManager knows their pictures.
struct Icons : CustomEnum<Icons, int> {
    using CustomEnum::CustomEnum;
    static const Icons area, ok, cancel, flip, storage, time, people, wip, basket_start, citizen, facebook;
};
