/*
 * Sets the cost of a frame over 10,000 components against a bare loop that makes the same virtual
 * calls; the difference is what the frame loop adds. Both build their objects before the timing
 * and unload them after it.
 */
#include "engine/object/Fields.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Scenes.h"

#include <benchmark/benchmark.h>

namespace bench {

class Counter : public Component {
    OBJECT(Counter, Component)
public:
    // Does next to nothing, so that the calls are measured and not their work.
    void OnFrame() override { ++frames; }
    int frames = 0;
};
FIELDS(Counter)

static std::vector<Component*> MakeCounters() {
    std::vector<Component*> counters(10'000);
    for (Component*& counter : counters) counter = &SceneObject::Create("counter").AddComponent<Counter>();
    return counters;
}

static void FrameOf10000Components(benchmark::State& state) {
    MakeCounters();
    for (auto _ : state) FrameLoop::Run(1.0 / 60);
    Scenes::UnloadAll();
}
BENCHMARK(FrameOf10000Components);

static void BareLoopOf10000VirtualCalls(benchmark::State& state) {
    std::vector<Component*> counters = MakeCounters();
    for (auto _ : state)
        for (Component* counter : counters) counter->OnFrame();
    Scenes::UnloadAll();
}
BENCHMARK(BareLoopOf10000VirtualCalls);

}
