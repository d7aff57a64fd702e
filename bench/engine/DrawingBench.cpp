/*
 * Times whole frames with 10,000 sprites, once at rest and once with each sprite moved before the
 * frame. The benchmark opens a window off the screen and installs the drawing, then ScatterSprites
 * fills the scene. One frame runs before the timing, so that first-time work stays out of the
 * result.
 */
#include "engine/draw/Camera.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Scenes.h"
#include "engine/system/AppWindow.h"
#include "engine/system/Random.h"

#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>

namespace bench {

// A unit is a pixel.
static std::vector<SceneObject*> ScatterSprites(Vector2 screen) {
    SceneObject& eye = SceneObject::Create("camera");
    eye.SetPosition({screen / 2.f, -10});
    // Half the height reaches up and half down from the centre: 360 each way for 720 pixels, which
    // makes a unit a pixel.
    eye.AddComponent<Camera>().orthographicSize = screen.y / 2;

    // With a fixed seed the sprites lie in the same places in each run.
    Random::Seed(1);
    std::vector<SceneObject*> objects(10'000);
    for (SceneObject*& object : objects) {
        object = &SceneObject::Create("sprite");
        object->SetPosition({Random::Range(0.f, screen.x), Random::Range(0.f, screen.y), 0});
        auto& renderer = object->AddComponent<SpriteRenderer>();
        renderer.SetSprite(&Sprite::Get("bread"));
        renderer.SetSize(Vector2(32));
    }
    return objects;
}

static void FrameOf10000Sprites(benchmark::State& state, bool moving) {
    const Vector2Int screen(1280, 720);
    AppWindow window(AppWindow::Kind::OffScreen, screen, "Benchmark");
    Drawing::Install();
    std::vector<SceneObject*> objects = ScatterSprites(screen);
    // glFinish waits for the drawing to end, so that its cost falls in the frame that caused it.
    auto frame = [] { FrameLoop::Run(1.0 / 60, FrameLoop::Drawing::Yes), glFinish(); };
    frame();

    Vector3 step(1.5f, 0.5f, 0);
    for (auto _ : state) {
        // The sign flips each time, so the sprites swing between two places and don't drift off
        // the screen.
        step = -step;
        if (moving)
            for (SceneObject* object : objects) object->SetLocalPosition(object->LocalPosition() + step);
        frame();
    }
    state.counters["draw calls"] = Drawing::LastFrame().drawCalls;
    Scenes::UnloadAll();
}
BENCHMARK_CAPTURE(FrameOf10000Sprites, still, false)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime();
BENCHMARK_CAPTURE(FrameOf10000Sprites, moving, true)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime();

}
