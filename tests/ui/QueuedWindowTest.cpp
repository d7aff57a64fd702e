/*
 * Checks that a queued window is handed back at once but opens only when its turn comes.
 */
#include "ui/WindowSamples.h"

using namespace TestInterface;
using testing::ElementsAre;
using testing::IsEmpty;

using QueuedWindow = WindowsTest;

TEST_F(QueuedWindow, ItWaitsForAllButSecondaryWindows) {
    Start();
    low->Open();
    EXPECT_EQ(GUIManager::OpenWindowQueued<MiddleWindow>(), middle.Get());
    RunFor(1);
    EXPECT_THAT(OpenWindows(), ElementsAre("LowWindow"));

    high->SetSettings(WindowSettings::Secondary | WindowSettings::ManualCloseOnly);
    // Opening high closes low, and a secondary window does not hold up the queue. middle then
    // leaves high open because of ManualCloseOnly.
    high->Open();
    RunFor(0.1);
    EXPECT_THAT(OpenWindows(), ElementsAre("HighWindow", "MiddleWindow"));
}

TEST_F(QueuedWindow, OfTwoTheMoreUrgentOpensLastAndStays) {
    Start();
    GUIManager::OpenWindowQueued<HighWindow>(Delay::Priority::High);
    GUIManager::OpenWindowQueued<LowWindow>(Delay::Priority::Low);
    RunFor(0.1);
    // low did open first; high followed and closed it.
    EXPECT_THAT(NotingWindow::notes, testing::Contains("low closed"));
    EXPECT_THAT(OpenWindows(), ElementsAre("HighWindow"));
}

TEST_F(QueuedWindow, OneThatRefusesLosesItsTurn) {
    Start();
    low->refusesOpen = true;
    GUIManager::OpenWindowQueued<LowWindow>();
    RunFor(0.1);
    low->refusesOpen = false;
    // If low were still queued, it could open once high has come and gone.
    high->Open(), high->Close();
    RunFor(1);
    EXPECT_THAT(OpenWindows(), IsEmpty());

    EXPECT_EQ(GUIManager::OpenWindowQueued<NotingWindow>(), nullptr);
    EXPECT_TRUE(TookOneError("not found!"));
}
