#include "world/areas/visuals/AreaForbidden.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "world/checkers/NodeCheckerArea.h"
#include "world/map/IMapObjectDraggable.h"
#include "world/map/Map.h"

FIELDS(AreaForbidden)

// Roads may be laid anywhere, and animals go to their yards by themselves.
static const INodeChecker* LandRuleOf(const IMapObject& object) {
    const auto* draggable = dynamic_cast<const IMapObjectDraggable*>(&object);
    if (!draggable) return nullptr;
    for (const INodeChecker* rule : draggable->GetNodeCheckers())
        if (dynamic_cast<const NodeCheckerArea*>(rule)) return rule;
    return nullptr;
}

void AreaForbidden::OnWake() {
    Base::OnWake();
    Filter().SetEnabled(false);
    Map::OnGridInitialized.Add<&AreaForbidden::OnGridInitialized>(this);
    Map::OnDragStart.Add<&AreaForbidden::OnDragStart>(this);
    Map::OnDragFinalize.Add<&AreaForbidden::Leave>(this);
}

void AreaForbidden::OnGridInitialized(Vector3 center, int width, int depth) {
    UpdateGrid(center, width + 2 * Surroundings, depth + 2 * Surroundings);
    covered.clear();
}

// The finger may take hold several times in one drag. Land may have been bought since the last.
void AreaForbidden::OnDragStart(IMapObject& object) {
    const INodeChecker* rule = LandRuleOf(object);
    Map* map = Map::Instance();
    if (!rule || !map || !IsInitialized() || targetAlpha > 0) return;
    std::vector<int> refused;
    const Vector2Int end = map->Size() + Surroundings;
    for (int index = 0, y = -Surroundings; y < end.y; ++y)
        for (int x = -Surroundings; x < end.x; ++x, ++index)
            if (Node* node = map->NodeAt(x, y); !node || !rule->IsAvailable(object, *node)) refused.push_back(index);
    if (refused != covered) BuildNow(covered = std::move(refused));
    FadeTo(1);
}

void AreaForbidden::Leave() { FadeTo(0); }

void AreaForbidden::FadeTo(float alpha) {
    if (std::exchange(targetAlpha, alpha) != alpha) StartRoutine(fading, ApproachAlpha());
}

Routine AreaForbidden::ApproachAlpha() {
    constexpr float speed = 4;
    Filter().SetEnabled(true);
    while (shownAlpha != targetAlpha) {
        const float step = speed * Clock::Delta();
        shownAlpha += Clamp(targetAlpha - shownAlpha, -step, step);
        SetAlpha(Filter(), shownAlpha);
        co_await NextFrame();
    }
    Filter().SetEnabled(shownAlpha > 0);
}
