#pragma once

#include "engine/scene/Application.h"
#include "engine/scene/Component.h"
#include "engine/system/Device.h"
#include "engine/system/Disk.h"
#include "engine/system/Log.h"

// The game without a display: a save folder of its own, seeded random numbers, and a clock that moves when told.
// An error in the log that the test has not taken fails it.
class GameTest : public testing::Test {
protected:
    static constexpr double FrameTime = 1.0 / 60;
    static constexpr double StartTime = 1'750'075'200;  // Monday, 16 June 2025, at noon

    GameTest();
    ~GameTest() override;

    // The game's own data is there; a test lays its files over it, and hides what it doesn't want.
    static void Data(std::string_view path, std::string json);
    static void HideData(std::string_view folder);

    // What is wired before the first scene. Call it after the test's data is written; it runs once.
    void StartEngine();
    // The whole start but for the loading screen, with a scene of the test's own or the game's.
    void StartGame(std::string sceneJson = "");
    // Starts the engine and puts one tree into the scene.
    SceneObject& Build(std::string templateJson) { return BuildUnder(nullptr, std::move(templateJson)); }
    SceneObject& BuildUnder(SceneObject* parent, std::string templateJson);
    template <class T> T& Build(std::string templateJson) {
        return *Build(std::move(templateJson)).GetComponentBelow<T>(true);
    }

    static void Frames(int count = 1, double seconds = FrameTime);
    static void RunFor(double seconds);
    // The wall clock jumps, as while the game is closed; then one frame runs.
    static void Skip(double seconds);
    // Whether the condition came to hold in time.
    static bool RunUntil(const std::function<bool()>& condition, double seconds = 10);

    // Each runs the frames that it takes. For single steps and more fingers there is Input.
    static void Tap(Vector2 position);
    static void Drag(Vector2 from, Vector2 to, double seconds = 0.4);

    // Puts a tree of widgets on a canvas that takes touches, and runs a frame. Its units are pixels at 1600 × 900.
    SceneObject& BuildUi(std::string templateJson);
    // What is shown under that name, or at a path of which steps may be left out: "Shop/buy". Null when there is none.
    static SceneObject* FindWidget(std::string_view path);
    // These fail the test when there is no such widget or part. A finger meets whatever covers the widget.
    static SceneObject& WidgetAt(std::string_view path);
    template <class T> static T& WidgetAt(std::string_view path) {
        if (T* part = WidgetAt(path).GetComponentBelow<T>()) return *part;
        throw std::runtime_error(Format("The widget {0} has no {1}", path, TypeName<T>()));
    }
    static std::string TextOf(std::string_view path);
    static Vector2 CenterOf(SceneObject& widget);
    static Vector2 CenterOf(std::string_view path) { return CenterOf(WidgetAt(path)); }
    static void TapWidget(SceneObject& widget) { Tap(CenterOf(widget)); }
    static void TapWidget(std::string_view path) { Tap(CenterOf(path)); }
    static void DragWidget(std::string_view path, Vector2 byPixels, double seconds = 0.4);
    static void DragWidget(std::string_view path, std::string_view onto) { Drag(CenterOf(path), CenterOf(onto)); }

    // Before anything is drawn, for the tests that look at pixels.
    void OpenWindow(Vector2Int size);
    // Runs a frame that draws. Pixels count from the lower left corner.
    void Draw();
    Color Pixel(int x, int y) const;

    // The errors since the last call.
    std::vector<std::string> TakeErrors();
    testing::AssertionResult TookOneError(std::string_view containing);
    static size_t AllocationsIn(const std::function<void()>& work);

    class TestDevice : public Device {
    public:
        DeviceFacts Facts() const override { return facts; }
        void MoveToBackground() override { ++timesSentToBackground; }

        DeviceFacts facts{.model = "Test", .language = "en"};
        std::vector<std::string> openedLinks;
        int timesSentToBackground = 0;

    private:
        bool HandOverLink(const std::string& link) override { return openedLinks.push_back(link), true; }
    } device;

private:
    Disk::TemporaryFolder saves;
    std::optional<Application> application{std::in_place};
    std::vector<uint8_t> pixels;
    Ref<SceneObject> uiScreen;
    bool engineStarted = false;
    int built = 0;
};
