/*
 * Names the first thing that keeps an area shut: the level is tested before the neighbours, so a
 * player short of both reads only of the level.
 */
#include "world/areas/AreaInfoController.h"

#include "core/language/Language.h"
#include "engine/object/Fields.h"
#include "state/player/Player.h"
#include "world/areas/Area.h"

FIELDS(AreaInfoController)

std::optional<std::string> AreaInfoController::MissingCondition(const Area& area) {
    if (Player::Current()->Level() < area.Level) return Language::Get("Level_needed", int(area.Level));
    if (area.EnabledForOpen()) return std::nullopt;
    return Language::Get("NeighboursFirst");
}
