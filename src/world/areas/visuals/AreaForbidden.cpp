/*
 * Lays a mesh over the cells where the thing being placed is refused, and fades it in and out. A
 * drag of an object with a NodeCheckerArea rule, or a call from outside, hands a test to
 * DarkenAllBut; Cover runs it over the grid and FadeTo starts the fade. Brighten fades the mesh
 * out again. The static calls work on the instance that woke last.
 */
#include "world/areas/visuals/AreaForbidden.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "world/areas/Area.h"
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
    instance = this;
    Filter().SetEnabled(false);
    Map::OnGridInitialized.Add<&AreaForbidden::OnGridInitialized>(this);
    Map::OnDragStart.Add<&AreaForbidden::OnDragStart>(this);
    Map::OnDragFinalize.AddOnce<&AreaForbidden::Brighten>();
    Area::OnGlobalUnlocked.Add<&AreaForbidden::OnAreaUnlocked>(this);
}

void AreaForbidden::OnGridInitialized(Vector3 center, int width, int depth) {
    UpdateGrid(center, width + 2 * Surroundings, depth + 2 * Surroundings);
    // The list holds indices into the former grid, so it must not be compared with those of the
    // new one.
    covered.clear();
}

// The finger may take hold several times in one drag.
void AreaForbidden::OnDragStart(IMapObject& object) {
    const INodeChecker* rule = LandRuleOf(object);
    // A target above 0 means that the darkness is there or on its way, so the test that was set
    // first stays in force.
    if (!rule || targetAlpha > 0) return;
    DarkenAllBut([rule, dragged = Ref(&object)](Node& node) { return dragged && rule->IsAvailable(*dragged, node); });
}

void AreaForbidden::DarkenAllBut(NodeTest isAllowed) {
    if (!instance || !Map::Instance() || !instance->IsInitialized()) return;
    instance->isAllowed = std::move(isAllowed);
    instance->Cover();
    instance->FadeTo(1);
}

void AreaForbidden::Brighten() {
    if (instance) instance->FadeTo(0);
}

// Perhaps for what waits to be placed there.
void AreaForbidden::OnAreaUnlocked() {
    if (targetAlpha > 0) Cover();
}

void AreaForbidden::Cover() {
    Map& map = *Map::Instance();
    std::vector<int> refused;
    const Vector2Int end = map.Size() + Surroundings;
    // The index counts cells row by row over the widened grid and must match the size given to
    // UpdateGrid. On a map 100 wide a row has 220 cells, so map cell (0, 0) is 60 * 220 + 60 =
    // 13260.
    for (int index = 0, y = -Surroundings; y < end.y; ++y)
        for (int x = -Surroundings; x < end.x; ++x, ++index)
            if (Node* node = map.NodeAt(x, y); !node || !isAllowed(*node)) refused.push_back(index);
    // An unchanged list keeps the present mesh and saves building it.
    if (refused != covered) BuildNow(covered = std::move(refused));
}

void AreaForbidden::FadeTo(float alpha) {
    if (std::exchange(targetAlpha, alpha) != alpha) StartRoutine(fading, ApproachAlpha());
}

Routine AreaForbidden::ApproachAlpha() {
    constexpr float speed = 4;
    Filter().SetEnabled(true);
    while (shownAlpha != targetAlpha) {
        // A frame of 0.05 moves alpha by 0.2 at most. The clamp shortens the last step, so that
        // alpha settles on the target instead of swinging around it, and the loop can end.
        const float step = speed * Clock::Delta();
        shownAlpha += Clamp(targetAlpha - shownAlpha, -step, step);
        SetAlpha(Filter(), shownAlpha);
        co_await NextFrame();
    }
    Filter().SetEnabled(shownAlpha > 0);
}
