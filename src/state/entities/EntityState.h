#pragma once

#include "engine/object/Enum.h"

// Saved as its number. The names are also the modes of state views.
enum class EntityState : uint8_t {
    NONE,
    BUILD,
    UPGRADE,
    IDLE,
    PRODUCE,
    MOVE,
    ATTACK,
    BROKEN,
    STATIC,
    AWAY,
    QUEST,
    MOVE_IN,
    MOVE_OUT,
    MOVE_OUT_SAD
};
ENUM(EntityState, NONE, BUILD, UPGRADE, IDLE, PRODUCE, MOVE, ATTACK, BROKEN, STATIC, AWAY, QUEST, MOVE_IN, MOVE_OUT,
     MOVE_OUT_SAD)
