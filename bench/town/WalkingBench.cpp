/*
 * Times three things in a town with 200 obstacles: a rebuild of the walking mesh, a frame in which
 * an obstacle is switched, and a frame with 40 people about. Each benchmark makes its own
 * WalkedTown, which scatters the obstacles under a fixed seed, runs one frame before it is used,
 * and unloads the scenes at its end.
 */
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Templates.h"
#include "engine/system/Random.h"
#include "engine/walk/WalkObstacle.h"
#include "engine/walk/WalkSurface.h"
#include "town/units/Unit.h"

#include <benchmark/benchmark.h>

namespace bench {

// The town's map with 200 buildings on it.
class WalkedTown {
public:
    WalkedTown() {
        Random::Seed(1);
        Templates::Instantiate("village/Map");
        surface = Templates::Instantiate("village/Walking")->GetComponent<WalkSurface>();
        for (int i = 0; i < 200; ++i) {
            // Overwritten in each round, so the last of the 200 remains: the one that
            // FrameThatSwitchesAnObstacle turns on and off.
            building = &SceneObject::Create("building").AddComponent<WalkObstacle>();
            building->size = {2, 1, 2};
            building->GetObject().SetPosition(Vector3(Random::Range(-28, 28), 0, Random::Range(-28, 22)));
        }
        FrameLoop::Run(1.0 / 60);
    }
    ~WalkedTown() { Scenes::UnloadAll(); }

    Ref<WalkSurface> surface;
    Ref<WalkObstacle> building;
};

static void BuildWalkingSurface(benchmark::State& state) {
    WalkedTown town;
    for (auto _ : state) {
        // Tells of a change first, as GetMesh could otherwise return the mesh it already has.
        town.surface->GetComponent<NavMeshCollector>()->CallModified();
        town.surface->GetMesh();
    }
}
BENCHMARK(BuildWalkingSurface)->Unit(benchmark::kMillisecond);

static void FrameThatSwitchesAnObstacle(benchmark::State& state) {
    WalkedTown town;
    for (auto _ : state) {
        // Rounds take turns at removing and restoring the obstacle, so the result is the mean of
        // both.
        town.building->SetEnabled(!town.building->IsEnabled());
        FrameLoop::Run(1.0 / 60);
    }
}
BENCHMARK(FrameThatSwitchesAnObstacle)->Unit(benchmark::kMillisecond);

static void FrameOf40Walkers(benchmark::State& state) {
    WalkedTown town;
    for (int i = 0; i < 40; ++i)
        Templates::Instantiate("characters/Person")->GetComponent<Unit>()->MoveAround({}, {40, 40}, false);
    // 300 frames of 0.1 seconds are 30 seconds of the game, in which the walkers leave their
    // common start.
    for (int i = 0; i < 300; ++i) FrameLoop::Run(0.1);
    for (auto _ : state) FrameLoop::Run(1.0 / 60);
}
BENCHMARK(FrameOf40Walkers)->Unit(benchmark::kMillisecond);

}
