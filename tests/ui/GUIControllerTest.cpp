/*
 * Checks what GUIController hands to a dialog's subscriber and the starting values it works out
 * for progress bars.
 */
#include "ui/requests/GUIController.h"

#include "core/time/Clocks.h"
#include "support/GameTest.h"

using Requests = GameTest;

TEST_F(Requests, ADialogsPartsArriveInOrderUnderTheirClasses) {
    // The handler is a lambda without captures, passed as a template argument, so the list has to
    // be static for it to be reachable.
    static std::vector<std::string> heard;
    GUIController::CallDialog
        .Add<[](const GUIController::Elements& parts, const std::string& title, const Callback<>& cancel) {
            heard.push_back(title);
            for (const auto& part : parts) heard.emplace_back(part->DynamicType().name);
            cancel();
        }>();
    GUIController::ShowDialog("Barn", {GUIController::AddMob("Hello"), GUIController::AddButtonConfirm()},
                              Callback<>([] { heard.push_back("cancelled"); }));
    EXPECT_THAT(heard,
                testing::ElementsAre("Barn", "DialogElements::Mob", "DialogElements::ButtonConfirm", "cancelled"));
}

TEST_F(Requests, BarsBeginAtWhatHasPassedOrIsThere) {
    StartEngine();
    // Current is the duration minus what remains: 60 - 15 = 45, and 10 past the end gives 70, not
    // capped at 60. A remainder of 2^40 is held at INT_MAX instead of being cut to its low 32
    // bits, which are zero.
    const std::pair<int64_t, double> cases[] = {{60, 0}, {15, 45}, {-10, 70}, {int64_t(1) << 40, 60.0 - INT_MAX}};
    for (auto [remaining, current] : cases) {
        auto bar = GUIController::AddTimerProgressbar(Clocks::Time() + remaining, 60, {});
        EXPECT_EQ(dynamic_cast<GUIController::TimerProgressbar&>(*bar).Current, current);
    }
    auto storage =
        std::dynamic_pointer_cast<GUIController::StorageProgressbar>(GUIController::AddStorageProgressbar(100, 150));
    EXPECT_EQ(std::tuple(storage->Current, storage->Addition, storage->Max), std::tuple(100, 50, 150));
}
