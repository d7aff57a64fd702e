/*
 * Repeats a piece of play three times within one running game and compares the memory held after
 * the first and the third round. The work is passed in as a function: opening windows, visiting a
 * friend, or leaving and loading again. Windows are closed and ten seconds pass before each
 * reading, so that passing effects don't count.
 */
#include "online/social/SocialManager.h"
#include "play/VisitingTest.h"
#include "state/entities/EntityData.h"
#include "state/entities/PlayerEntities.h"
#include "support/Allocators.h"
#include "ui/windows/EntityWindowBase.h"
#include "ui/windows/GUIManager.h"
#include "world/links/EntityGUIManager.h"

namespace {

// Whatever stays behind is held by somebody: objects, subscriptions, pictures, sounds.
class SlowRepetition : public VisitingTest {
protected:
    static void Close() {
        RunFor(0.3);
        GUIManager::CloseAllWindows(true);
        RunFor(0.7);
    }
    static void OpenEveryWindow() {
        const auto& all = WindowBase::Existing();
        // Iterates over a copy, since opening and closing may change the list itself. A window may
        // be gone by its turn, hence the null check. Those of entities are left to the loop below,
        // which has an entity to open them with.
        for (Ref<WindowBase> window : std::vector<Ref<WindowBase>>(all.begin(), all.end())) {
            if (!window || dynamic_cast<EntityWindowBase*>(window.Get())) continue;
            window->OpenForced();
            Close();
        }
        std::set<int> kinds;
        // One entity of each kind is enough: a second field has an id that is already in the set
        // and is skipped.
        for (Ref<EntityBase> entity : PlayerEntities::Current()->GetEntities().ToVector())
            if (entity && kinds.insert(entity->GetEntityData().id).second &&
                EntityGUIManager::OpenEntityInterface(*entity))
                Close();
    }
    static void VisitAFriend() {
        Players::LoadFriend(*SocialManager::Bot());
        Arrive();
        ASSERT_NE(Player::Active(), Player::Current());
        Players::ReturnHome();
        Arrive();
        ASSERT_EQ(Player::Active(), Player::Current());
    }

    // The first time fills pools and tables. People on their way need a little more or less at any moment.
    void ExpectNothingToStay(const std::function<void()>& work) {
        Launch(20);
        std::vector<int64_t> held;
        for (int time = 0; time < 3; ++time) {
            work();
            Close();
            RunFor(10);
            held.push_back(Allocators::Held());
        }
        // If the first round ends with 100 MB, the third must stay below 101 MB. The second is
        // only printed.
        EXPECT_LT(held[2], held[0] * 1.01) << testing::PrintToString(held);
    }
};

}

TEST_F(SlowRepetition, OfOpeningEveryWindowLeavesNothing) { ExpectNothingToStay(&OpenEveryWindow); }
TEST_F(SlowRepetition, OfVisitsLeavesNothing) { ExpectNothingToStay(&VisitAFriend); }
TEST_F(SlowRepetition, OfLoadsLeavesNothing) {
    ExpectNothingToStay([&] { LeaveFor(5); });
}
