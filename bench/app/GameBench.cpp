#include "app/FullTown.h"
#include "app/GameScript.h"
#include "app/Startup.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Sheet.h"
#include "engine/scene/Application.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Clock.h"
#include "engine/system/Disk.h"
#include "engine/system/Preferences.h"
#include "state/entities/EntityBase.h"
#include "state/entities/PlayerEntities.h"
#include "ui/windows/EntityWindowBase.h"
#include "ui/windows/GUIManager.h"
#include "world/links/EntityGUIManager.h"

#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>
#include <ctime>
#include <sys/resource.h>

namespace bench {

// The game as a player starts it, up to the moment when he can touch it.
class RunningGame {
public:
    explicit RunningGame(bool isTown) {
        Disk::SetSaveFolder(saves.GetPath());
        Preferences::Reload();
        application.OpenWindow(AppWindow::Kind::OffScreen, {1600, 900}, "Benchmark");
        Sheet::Get().Reserve(Sheet::PagesOfTown);
        Startup::BeforeFirstScene();
        if (isTown) FullTown::Set();
        Scenes::Load(Startup::FirstScene);
        Startup::AfterFirstScene();
        for (double last = Clock::RealNow(); !GameScript::HasBegun(); Show()) {
            const double now = Clock::RealNow();
            FrameLoop::Run(now - std::exchange(last, now), FrameLoop::Drawing::Yes);
        }
    }

    static void Frame(FrameLoop::Drawing drawing) { FrameLoop::Run(1.0 / 60, drawing); }

    // As on a display, where the next frame begins when this one is shown. Otherwise a driver that draws in software
    // heaps up frames, each in memory that the system has yet to give, and that would be measured.
    static void Show() { glFinish(); }

private:
    Disk::TemporaryFolder saves;
    Application application;
};

// Tells the frame that took longest, of the game's own thread: the others do the work of a graphics card.
class SlowestOpening {
public:
    void Watch(std::string_view what, const std::function<void()>& open) {
        constexpr int framesToShow = 15, framesToHide = 40;
        for (int frame = 0; frame < framesToShow; ++frame) {
            const double began = ThreadMilliseconds();
            const long fresh = ThreadFreshPages();
            if (frame == 0) open();
            RunningGame::Frame(FrameLoop::Drawing::Yes);
            freshPages = std::max(freshPages, ThreadFreshPages() - fresh);
            if (const double took = ThreadMilliseconds() - began; took > milliseconds) milliseconds = took, name = what;
            RunningGame::Show();
        }
        GUIManager::CloseAllWindows(true);
        // Drawn too: in calm frames the game gets ready for the next window.
        for (int frame = 0; frame < framesToHide; ++frame) {
            RunningGame::Frame(FrameLoop::Drawing::Yes);
            RunningGame::Show();
        }
    }

    void ReportTo(benchmark::State& state) const {
        state.SetLabel(name);
        state.counters["slowest frame, ms"] = milliseconds;
        state.counters["fresh pages"] = double(freshPages);
    }

private:
    static double ThreadMilliseconds() {
        timespec time;
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
    }

    // Memory that the system had yet to give: it makes a frame late, and tells so on a busy machine too.
    static long ThreadFreshPages() {
        rusage usage;
        getrusage(RUSAGE_THREAD, &usage);
        return usage.ru_minflt;
    }

    double milliseconds = 0;
    long freshPages = 0;
    std::string name;
};

static void Start(benchmark::State& state, bool isTown) {
    for (auto _ : state) RunningGame game(isTown);
}

static void FrameWithoutDrawing(benchmark::State& state, bool isTown) {
    RunningGame game(isTown);
    for (auto _ : state) game.Frame(FrameLoop::Drawing::No);
}

static void FrameWithDrawing(benchmark::State& state, bool isTown) {
    RunningGame game(isTown);
    for (auto _ : state) game.Frame(FrameLoop::Drawing::Yes), game.Show();
    state.counters["draw calls"] = Drawing::LastFrame().drawCalls;
}

static void Save(benchmark::State& state, bool isTown) {
    RunningGame game(isTown);
    for (auto _ : state) Player::Current()->Save(true);
}

// Each for the first time, which is the slowest: of every kind of entity, and those that belong to none.
static void OpenAllWindows(benchmark::State& state, bool isTown) {
    SlowestOpening slowest;
    for (auto _ : state) {
        RunningGame game(isTown);
        std::set<const EntityData*> kinds;
        for (Ref<EntityBase> entity : PlayerEntities::Active()->GetEntities([](EntityBase&) { return true; }))
            if (entity && kinds.insert(&entity->GetEntityData()).second)
                slowest.Watch(entity->GetEntityData().Name(), [&] { EntityGUIManager::OpenEntityInterface(*entity); });
        for (WindowBase* window : WindowBase::List(WindowBase::Existing()))
            if (window && !dynamic_cast<EntityWindowBase*>(window))
                slowest.Watch(window->DynamicType().name, [&] { window->OpenForced(); });
    }
    slowest.ReportTo(state);
}

static void ForBoth(const char* name, void (*run)(benchmark::State&, bool)) {
    for (bool isTown : {false, true})
        benchmark::RegisterBenchmark(Format("{0}/{1}", name, isTown ? "town" : "village").c_str(), run, isTown)
            ->Unit(benchmark::kMillisecond)
            ->MeasureProcessCPUTime();
}

static const bool registered = [] {
    ForBoth("Start", Start);
    ForBoth("FrameWithoutDrawing", FrameWithoutDrawing);
    ForBoth("FrameWithDrawing", FrameWithDrawing);
    ForBoth("Save", Save);
    ForBoth("OpenAllWindows", OpenAllWindows);
    return true;
}();

}
