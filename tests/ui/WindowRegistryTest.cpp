/*
 * Checks how windows start with their scene and are later looked up by class. The scene's objects
 * carry the windows, which initialize and wake while the root canvas is still off; those that did
 * not open are then made inactive. NotingWindow::notes records the order of these steps.
 */
#include "engine/scene/Scenes.h"
#include "engine/system/Screen.h"
#include "engine/ui/Canvas.h"
#include "ui/WindowSamples.h"
#include "ui/windows/WindowBackground.h"

using namespace TestInterface;
using testing::ElementsAre;
using testing::HasSubstr;

using WindowRegistry = WindowsTest;

TEST_F(WindowRegistry, WindowsWakeUnseenAndOnlyThoseThatOpenedStay) {
    static int sizes = 0;
    GUIManager::OnDimentionChangeGlobal.Add<[] { ++sizes; }>();
    StartGame(Scene(R"({ "name": "a", "active": false, "parts": [{ "is": "LowWindow", "opensOnWake": true }] },
                       { "name": "b", "parts": ["MiddleWindow"] })"));
    // a is inactive in the scene and wakes all the same. It goes through its whole start, opening
    // included, before b begins.
    EXPECT_THAT(NotingWindow::notes,
                ElementsAre("a Initialize", "a OnWake", "a OnOpen", "a opened", "b Initialize", "b OnWake"));
    EXPECT_TRUE(GUIManager::IsInitializing());

    Frames(2);
    EXPECT_FALSE(GUIManager::IsInitializing());
    EXPECT_TRUE(GUIManager::GetWindow<LowWindow>()->GetObject().IsActive());
    EXPECT_FALSE(GUIManager::GetWindow<MiddleWindow>()->GetObject().IsActive());
    EXPECT_EQ(WindowBackground::Instance()->GetMode(), WindowBackground::Mode::SolidClickable);
    EXPECT_FALSE(GUIManager::RootCanvas()->IsEnabled());

    // Counting starts afresh here, so the one report belongs to the phase in which the canvas
    // appears; the new screen size adds the second.
    sizes = 0;
    RunFor(0.15);
    EXPECT_TRUE(GUIManager::RootCanvas()->IsEnabled());
    EXPECT_EQ(sizes, 1);
    Screen::SetSize({900, 1600});
    Frames();
    EXPECT_EQ(sizes, 2);
}

TEST_F(WindowRegistry, ASecondWindowOfAClassOrABrokenOneStopsNothing) {
    StartGame(Scene(R"({ "name": "first", "parts": ["LowWindow"] }, { "name": "second", "parts": ["LowWindow"] },
                       { "parts": [{ "is": "MiddleWindow", "failsToInitialize": true }] }, { "parts": ["HighWindow"] })"));
    Settle();
    // Each fault is logged and passed over: the first LowWindow keeps its place, the second never
    // wakes, and HighWindow can still open.
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("LowWindow exists already"), HasSubstr("Broken window")));
    EXPECT_EQ(GUIManager::GetWindow<LowWindow>()->GetObject().Name(), "first");
    EXPECT_THAT(NotingWindow::notes, testing::Not(testing::Contains("second OnWake")));
    EXPECT_TRUE(GUIManager::OpenWindow<HighWindow>()->IsOpened());
}

TEST_F(WindowRegistry, ASceneThatIsLoadedAgainBeginsAnew) {
    Start();
    middle->SetSettings(WindowSettings::HideMainUI);
    middle->Open();
    Scenes::Load("Test");
    Settle();
    EXPECT_FALSE(GUIManager::AnyWindowsOpened(false));
    EXPECT_FALSE(GUIManager::IsAnyUIHidden());
    // Three and not six: the windows of the earlier load have left the list, as have their
    // requests to hide interface parts.
    EXPECT_EQ(WindowBase::Existing().size(), 3u);
    EXPECT_TRUE(GUIManager::OpenWindow<MiddleWindow>()->IsOpened());
}

TEST_F(WindowRegistry, WindowsAreFoundByExactClassAndCountAsOpenForTheirBases) {
    Start();
    const TypeInfo *lowType = &LowWindow::StaticType(), *middleType = &MiddleWindow::StaticType();
    high->Open();
    // An open HighWindow also counts as a MiddleWindow. GetOpened with a single class wants
    // exactly that class, while IsWindowOpened, GetWindows and the list form of GetOpened accept
    // derived ones too.
    EXPECT_EQ(GUIManager::GetOpened<MiddleWindow>(), nullptr);
    EXPECT_TRUE(GUIManager::IsWindowOpened<MiddleWindow>());
    EXPECT_THAT(GUIManager::GetWindows(*middleType), ElementsAre(middle.Get(), high.Get()));
    EXPECT_EQ(GUIManager::GetOpened(std::array{lowType, middleType}), high.Get());
    // With true one open class of the list is enough; with false all must be open, and low is not.
    // An empty list passes either way.
    EXPECT_TRUE(GUIManager::IsWindowOpened(true, std::array{lowType, middleType}));
    EXPECT_FALSE(GUIManager::IsWindowOpened(false, std::array{lowType, middleType}));
    EXPECT_TRUE(GUIManager::IsWindowOpened(true, {}) && GUIManager::IsWindowOpened(false, {}));

    // The base class itself has no window in the scene, and derived windows do not stand in for
    // it.
    EXPECT_EQ(GUIManager::OpenWindow<NotingWindow>(), nullptr);
    EXPECT_TRUE(TookOneError("GUI Element of type NotingWindow not found!"));
}
