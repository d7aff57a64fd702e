/*
 * Sets up one game in the process, with fixed time and seed, and drives it frame by frame. A test
 * first lays out its data, then starts the engine, directly or through StartGame or a Build
 * method, and then runs frames, touches and looks at widgets. Errors from the log gather in one
 * list; TakeErrors empties it, and the destructor fails the test over what is left.
 */
#include "support/GameTest.h"

#include "app/NamedThings.h"
#include "app/Startup.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/TemplateReader.h"
#include "engine/scene/Templates.h"
#include "engine/system/Clock.h"
#include "engine/system/DataFiles.h"
#include "engine/system/Random.h"
#include "engine/system/Screen.h"
#include "engine/system/TouchScript.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"
#include "support/Allocators.h"
#include "support/TestInterface.h"
#include "support/TestLessons.h"

#include <dlfcn.h>
#include <link.h>

static std::vector<std::string> errors;

static void NoteError(const LogLine& line) {
    if (line.type >= LogType::Error) errors.push_back(line.message);
}

GameTest::GameTest() {
    static bool used = false;
    // The flag outlives the fixture, so a second one throws here, before it would add the log's
    // handler again.
    if (std::exchange(used, true)) throw std::logic_error("A process runs one game: use ./test --only REGEX");
    Log::OnLine.Add<&NoteError>();
    Disk::SetSaveFolder(saves.GetPath());
    Device::SetCurrent(&device);
    Clock::SetManual(StartTime);
    Random::Seed(1);
}

GameTest::~GameTest() {
    // The game ends while its device is still set, and before the list is checked, so errors from
    // its shutdown count too.
    application.reset();
    Device::SetCurrent(nullptr);
    EXPECT_THAT(errors, testing::IsEmpty()) << "Errors in the log that the test did not expect";
}

void GameTest::Data(std::string_view path, std::string json) { DataFiles::Put(path, std::move(json)); }
void GameTest::HideData(std::string_view folder) {
    DataFiles::Hide(folder);
    // The winter's kinds, orders and quests name each other: without one of these tables all of them go.
    constexpr std::string_view tables[] = {"tables/entities", "tables/orders", "tables/quests"};
    // Only a whole table brings the winter's along. A single file, as EntityKind hides it, ends
    // here.
    if (std::ranges::count(tables, folder) == 0) return;
    for (std::string_view table : tables) DataFiles::Hide(Format("{0}/winter", table));
    DataFiles::Hide("tables/entities/customers/customer_santa.json");
    // It names the manor and the mine, and the mine an order.
    Data("components/ComponentJobQueue.json",
         R"({ "DefaultCollector": "shared_basket", "producers": { "experience": [] } })");
}

void GameTest::StartEngine() {
    if (std::exchange(engineStarted, true)) return;
    if (!TestLessons::arePlayed) Data("templates/tutorials/Lessons.json", "{}");
    Startup::BeforeFirstScene();
}

void GameTest::StartGame(std::string sceneJson) {
    // Asked before the text is moved away, since the scene's name below depends on it as well.
    bool own = !sceneJson.empty();
    if (own) Data("scenes/Test.json", std::move(sceneJson));
    StartEngine();
    Startup::AfterFirstScene();
    Scenes::Load(own ? "Test" : Startup::GameScene);
}

SceneObject& GameTest::BuildUnder(SceneObject* parent, std::string templateJson) {
    // A fresh name for each tree, Built1, Built2 and so on, so that a later template doesn't
    // replace an earlier one.
    std::string name = Format("Built{0}", ++built);
    Data(Format("templates/{0}.json", name), std::move(templateJson));
    StartEngine();
    SceneObject* object = Templates::Instantiate(name, parent);
    if (!object) throw std::runtime_error("The test's template is broken");
    return *object;
}

void GameTest::Frames(int count, double seconds) {
    while (count-- > 0) FrameLoop::Run(seconds);
}

// The small deduction absorbs rounding: half a second may come out a hair above 30 frames, and
// would be rounded up to 31. A real remainder still gets its frame: 0.51 seconds are 30.6, so 31.
void GameTest::RunFor(double seconds) { Frames(CeilTo(seconds / FrameTime - 1e-3)); }

void GameTest::Skip(double seconds) {
    Clock::Skip(seconds);
    Frames();
}

bool GameTest::RunUntil(const std::function<bool()>& condition, double seconds) {
    // The condition is asked before the time, so it costs no frame if it holds already, and it
    // still counts when it comes true in the last one.
    for (double end = Clock::Now() + seconds; !condition(); Frames())
        if (Clock::Now() >= end) return false;
    return true;
}

void GameTest::Tap(Vector2 position) { Drag(position, position, 0); }

void GameTest::Drag(Vector2 from, Vector2 to, double seconds) {
    TestInterface::LookBeforeTouching(from);
    for (TouchScript script(Format("drag {0} {1} {2} {3} {4}", from.x, from.y, to.x, to.y, seconds)); !script.IsOver();
         Frames())
        script.Play();
}

SceneObject& GameTest::BuildUi(std::string templateJson) {
    // The first call makes the canvas, and later trees share it.
    if (!uiScreen) uiScreen = &Build(R"({ "layer": "UI", "parts": ["Canvas", "GraphicRaycaster"] })");
    if (!EventSystem::Current()) uiScreen->AddComponent<EventSystem>();
    SceneObject& tree = BuildUnder(uiScreen, std::move(templateJson));
    // The tree still bears its template's name, which leads back to its file. A name given in the
    // text then replaces it, so that the test can look the tree up by that.
    if (JsonValue name = DataFiles::Read(TemplateReader::PathOf(tree.Name()))["name"]; name.IsText())
        tree.SetName(name.AsText());
    Frames();
    return tree;
}

SceneObject* GameTest::FindWidget(std::string_view path) { return NamedThings::Widget(path); }

SceneObject& GameTest::WidgetAt(std::string_view path) {
    if (SceneObject* widget = FindWidget(path)) return *widget;
    throw std::runtime_error(Format("No widget {0} is shown", path));
}

std::string GameTest::TextOf(std::string_view path) { return WidgetAt<Text>(path).GetText(); }

Vector2 GameTest::CenterOf(SceneObject& widget) {
    // Brings the layout up to date first; otherwise a widget just changed would be measured at its
    // old place.
    Layout::Update();
    return Frame::Of(widget).ScreenRect().Center();
}

void GameTest::DragWidget(std::string_view path, Vector2 byPixels, double seconds) {
    Drag(CenterOf(path), CenterOf(path) + byPixels, seconds);
}

// The graphics driver keeps some memory for good in its own variables. Unloaded with the window, it would take those
// along, and the leak check would find the memory without an owner.
static void KeepLibrariesLoaded() {
    std::vector<std::string> paths;
    auto note = [](dl_phdr_info* library, size_t, void* list) {
        static_cast<decltype(paths)*>(list)->push_back(library->dlpi_name);
        return 0;
    };
    // Names are gathered first and libraries opened afterwards, not while the loader is still
    // walking its list.
    dl_iterate_phdr(note, &paths);
    // NOLOAD brings in nothing new; it lets NODELETE be set on what is loaded already.
    for (const std::string& path : paths) dlopen(path.c_str(), RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
}

void GameTest::OpenWindow(Vector2Int size) {
    application->OpenWindow(AppWindow::Kind::OffScreen, size, "Test");
    KeepLibrariesLoaded();
}

void GameTest::Draw() {
    FrameLoop::Run(FrameTime, FrameLoop::Drawing::Yes);
    pixels = AppWindow::Current()->ReadPixels();
}

Color GameTest::Pixel(int x, int y) const {
    // Four bytes a pixel, row after row: at a width of 1600, x 2 and y 1 start at byte 6408.
    // Before the first Draw there are no pixels and at() throws.
    const uint8_t* pixel = &pixels.at(size_t(y * Screen::Size().x + x) * 4);
    return Color(Vector4(pixel[0], pixel[1], pixel[2], pixel[3]) / 255.f);
}

std::vector<std::string> GameTest::TakeErrors() { return std::exchange(errors, {}); }

testing::AssertionResult GameTest::TookOneError(std::string_view containing) {
    // Taken whether they match or not, so the destructor doesn't report the same errors again.
    auto taken = TakeErrors();
    if (taken.size() == 1 && taken[0].find(containing) != std::string::npos) return testing::AssertionSuccess();
    return testing::AssertionFailure() << "The errors were " << testing::PrintToString(taken);
}

size_t GameTest::AllocationsIn(const std::function<void()>& work) {
    // Counts this thread's allocations, including those that the work frees again.
    size_t before = Allocators::Count();
    work();
    return Allocators::Count() - before;
}
