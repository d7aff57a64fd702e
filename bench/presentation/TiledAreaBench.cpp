/*
 * Times TiledAreaBase::Apply on a full grid of 60 by 60, that is 3,600 tiles, for the optimization
 * types 0 and 1. The object, its patterns and its grid are made ready first, and only the repeated
 * Apply is timed.
 */
#include "engine/scene/Scenes.h"
#include "engine/scene/TemplateReader.h"
#include "presentation/mesh/TiledAreaBase.h"

#include <benchmark/benchmark.h>

namespace {

struct Tile {
    int NodeInGridIndex() const { return index; }
    int index;
};

// The argument is the OptimizationType of both the centre and the sides.
void ApplyToAWholeMapOf60By60(benchmark::State& state) {
    constexpr int side = 60;
    SceneObject& object = SceneObject::Create("tiled");
    // Off while the template is read, so that the component has its patterns by the time its
    // object becomes active.
    object.SetActive(false);
    TemplateReader().Read(object, JsonValue::FromAuthored(R"({ "tiledAreaBase": { "BackgroundAsSubmesh": true,
        "patterns": { "Center": { "rect": [0, 0, 1, 1] }, "Background": { "rect": [0, 0, 1, 1] } } } })",
                                                          "bench"));
    object.SetActive(true);
    auto& tiled = *object.GetComponent<TiledAreaBase>();
    tiled.OptimizeCenter = tiled.OptimizeSides = TiledAreaBase::OptimizationType(state.range(0));
    tiled.UpdateGrid({}, side, side);

    std::vector<std::optional<Tile>> tiles;
    // Each cell gets a tile, so none of the optionals is empty.
    for (int index = 0; index < side * side; ++index) tiles.push_back(Tile{index});
    for (auto _ : state) tiled.Apply(tiles);
    Scenes::UnloadAll();
}
BENCHMARK(ApplyToAWholeMapOf60By60)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

}
