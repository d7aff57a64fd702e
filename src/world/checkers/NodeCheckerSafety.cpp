#include "world/checkers/NodeCheckerSafety.h"

#include "engine/object/Fields.h"
#include "world/checkers/SafetyZones.h"

FIELDS(NodeCheckerSafety)

bool NodeCheckerSafety::IsAvailable(IMapObject& mapObject, Node& node) const {
    auto guards = SafetyZones::GetSafetyObjects(&node);
    return guards.empty() || std::ranges::any_of(guards, [&](IMapObject* guard) { return guard == &mapObject; });
}
