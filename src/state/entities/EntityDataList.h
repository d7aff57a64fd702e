#pragma once

#include "state/entities/EntityData.h"

// Entity kinds as data names them: ["bakery", "dairy"].
using EntityDataList = std::vector<Ref<EntityData>>;
