#include "town/units/UnitPath.h"

#include "core/collections/ExList.h"
#include "engine/object/Fields.h"

FIELDS(UnitPath, WalkPath)
FIELDS(UnitPath::Transition, Start, End)

void UnitPath::Init() {
    std::erase_if(WalkPath, [](const Transition& way) { return !way.Start || !way.End; });
    nodes.clear();
    for (const Transition& way : WalkPath) {
        ExList::AddOnce(nodes, way.Start);
        ExList::AddOnce(nodes, way.End);
    }
}

UnitPathPosition* UnitPath::GetRandom() const { return ExList::GetRandom(nodes); }

UnitPathPosition* UnitPath::GetNearest(Vector3 position) const {
    auto distance = [&](UnitPathPosition* node) { return node ? glm::distance(node->Center(), position) : INFINITY; };
    return nodes.empty() ? nullptr : std::ranges::min(nodes, {}, distance).Get();
}

UnitPathPosition* UnitPath::GetNext(const UnitPathPosition& current) const {
    UnitPathPosition* chosen = nullptr;
    int equals = 0;
    for (const Transition& way : WalkPath) {
        UnitPathPosition* other = way.Start == &current ? way.End : way.End == &current ? way.Start : nullptr;
        if (!other || (chosen && other->Users > chosen->Users)) continue;
        equals = chosen && other->Users == chosen->Users ? equals + 1 : 1;
        // So each of the equals has the same chance, without a list of them.
        if (Random::Range(0, equals) == 0) chosen = other;
    }
    return chosen;
}
