/*
 * Opens loot boxes with taps, the back key and a finished room, and checks what is paid out, when
 * and in which order. Show queues a box, the first tap on it opens it, and later taps hurry the
 * items home and go on to the next box. Gains and the boxes' callbacks write to one shared log,
 * events, so a single comparison covers their order too. Much depends on time, so the waits before
 * the taps are part of what is tested.
 */
#include "camera/GameCamera.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "side_features/interiors/InteriorController.h"
#include "side_features/interiors/UIRoomList.h"
#include "support/PlayerTest.h"
#include "support/TestInterface.h"
#include "ui/lists/GUIList.h"
#include "ui/lists/IconPrefab.h"
#include "ui/windows/GUIManager.h"
#include "windows/lootbox/UILootbox.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::vector<std::string> events;
// A gain that comes without a source object, thus with nothing on the screen to start from, is
// marked as from nowhere.
void NoteGain(int id, double count, SceneObject* source, DisplayType, bool) {
    events.push_back(Format("{0} {1}{2}", Item(id, 0).Name(), count, source ? "" : " from nowhere"));
}

class Lootbox : public PlayerTest {
protected:
    void Start() {
        events.clear();
        StartPlayer(
            R"({ "use": "camera/WorldCamera" }, { "use": "services/Sound" }, { "parts": ["RoomRewardDrop"] }, )" +
            TestInterface::With(
                R"({ "use": "windows/RoomList" }, { "use": "windows/Lootbox" }, { "use": "windows/ItemHint" })"));
        Items().ItemUpdatedEventEnd.Add<&NoteGain>();
        TestInterface::Settle();
    }
    // The callback logs the name and whether the window is still open for another box. The name is
    // copied, because the text behind the view may be gone when the callback runs.
    static void Show(std::string_view name, BoxLevel level, ItemList items, bool playDropEffect = true) {
        UILootbox::Show(std::move(items), level, RewardOwner::ChristmasTree, false, playDropEffect,
                        Callback<>([name = std::string(name)] {
                            events.push_back(name + (GUIManager::IsWindowOpened<UILootbox>() ? ", more" : ""));
                        }));
    }
    static std::string Paper() { return WidgetAt<Image>("holder/box").GetSprite()->Name(); }
    static void TapAfter(double seconds) {
        RunFor(seconds);
        TapWidget("Lootbox/tap");
    }
    static std::vector<std::string> Counts() {
        std::vector<std::string> counts;
        for (const GUIItem& tile : *WidgetAt("Lootbox/items").GetComponent<GUIList>())
            counts.push_back(dynamic_cast<const IconPrefab&>(tile).Text->GetText());
        return counts;
    }
    // However a box was left, the window has to be closed, the looping sound ended and the
    // camera's restrictions lifted.
    static void ExpectQuiet() {
        RunFor(0.5);
        EXPECT_THAT(TestInterface::OpenWindows(), IsEmpty());
        EXPECT_THAT(Sound::GetPlayingSoundObjects("sparkles_loop"), IsEmpty());
        EXPECT_EQ(GameCamera::GetRestrictions(), GameCamera::Restrictions::None);
    }
};

}

TEST_F(Lootbox, BoxesComeOneAfterTheOtherAndCountUpToWhatTheyHold) {
    Start();
    Show("plain", BoxLevel::Normal, {Stack("coins", 500), Stack("gems", 2)});
    Show("precious", BoxLevel::Legendary, {}, false);
    // After 0.3 seconds the camera is already held, though the box itself isn't there yet.
    RunFor(0.3);
    EXPECT_FALSE(FindWidget("holder/box"));
    EXPECT_TRUE(GameCamera::IsRestricted(GameCamera::Restrictions::UI));
    RunFor(0.5);
    EXPECT_EQ(Paper(), "lootbox_normal");
    TapAfter(0);
    RunFor(1.3);
    EXPECT_THAT(Counts(), ElementsAre("", ""));
    EXPECT_FALSE(Sound::GetPlayingSoundObjects("sparkles_loop").empty());

    // In mid-flight the first tap brings everything home, and the next one goes on.
    TapAfter(0.6);
    RunFor(0.1);
    EXPECT_THAT(Counts(), ElementsAre("500", "2"));
    EXPECT_THAT(events, IsEmpty());
    TapAfter(0.5);
    // The gains come in the reverse order of the list, and the second box is still waiting, hence
    // the "more".
    EXPECT_THAT(events, ElementsAre("gems 2", "coins 500", "plain, more"));

    RunFor(1);
    EXPECT_EQ(Paper(), "lootbox_legendary");
    TapAfter(0);
    TapAfter(2);
    EXPECT_EQ(events.back(), "precious");
    // The empty box adds its name but no gain to the three entries before it.
    EXPECT_EQ(events.size(), 4u);
    ExpectQuiet();
}

TEST_F(Lootbox, TheBackKeyLosesNothingAtAnyStep) {
    Start();
    // The seconds run from showing the box, which is tapped at 0.8 if the time goes beyond that.
    // So 1.5 means 0.7 after the tap, when gains still have no source, and from 2.3 on they have
    // one.
    for (double seconds : {0.2, 0.8, 1.5, 2.3, 2.6, 5.0}) {
        SCOPED_TRACE(seconds);
        events.clear();
        Show("box", BoxLevel::Rare, {Stack("coins", 500), Stack("gems", 2)});
        RunFor(std::min(seconds, 0.8));
        if (seconds > 0.8) TapAfter(0), RunFor(seconds - 0.8);
        TestInterface::PressBack();
        ExpectQuiet();
        const std::string source = seconds < 2 ? " from nowhere" : "";
        EXPECT_THAT(events, ElementsAre("gems 2" + source, "coins 500" + source, "box"));
    }
}

TEST_F(Lootbox, TheCountersDoNotWaitForBoxesThatAreLeft) {
    Start();
    Show("first", BoxLevel::Normal, {Stack("coins", 500)});
    Show("second", BoxLevel::Rare, {Stack("gems", 2)});
    RunFor(1);
    TestInterface::PressBack();
    ExpectQuiet();
    // Leaving reports the gems of the unopened second box together with the first one's coins, but
    // the second callback waits for its own box.
    EXPECT_THAT(events, ElementsAre("gems 2 from nowhere", "coins 500 from nowhere", "first"));

    auto& window = *GUIManager::GetWindow<UILootbox>();
    // While the window may not open, the third box's gain is reported at once and the box stays in
    // the queue behind the second.
    window.CanOpen.Add<[] { return false; }>();
    Show("third", BoxLevel::Normal, {Stack("gems", 3)});
    EXPECT_EQ(events.back(), "gems 3 from nowhere");
    events.clear();
    window.OpenForced();
    RunFor(1);
    EXPECT_EQ(Paper(), "lootbox_rare");
    TapAfter(0);
    TapAfter(5);
    // These gems were reported when the boxes were left, so opening the second one logs no gain
    // again; the third is still to come.
    EXPECT_THAT(events, ElementsAre("second, more"));
}

TEST_F(Lootbox, ARoomsRewardOpensOneBoxAndThenTheRoomList) {
    Start();
    Me().SetLevel(12);
    InteriorController& progress = *InteriorController::Current();
    const RoomData& room = *InteriorData::GetRoom("manor_parlour");
    ASSERT_TRUE(progress.TryStartRoom(room.name));
    // Finishing the room takes a choice for every step: variant v1 where something is built, an
    // empty one elsewhere.
    for (const BuildStep& step : room.buildOrder)
        progress.PickVariant(room, step.majorAction.item, step.majorAction.buildMode ? "v1" : "");
    GUIManager::OpenWindow<UIRoomList>();
    RunFor(1);
    events.clear();
    const double gems = Count("gems");
    TapWidget("RoomList/show");
    RunFor(1);
    EXPECT_THAT(TestInterface::OpenWindows(), ElementsAre("UILootbox"));
    EXPECT_GT(Count("gems"), gems) << "before the box opens";
    EXPECT_EQ(Paper(), "lootbox_epic");
    TapAfter(0);
    TapAfter(5);
    RunFor(1);
    // The list made way for the box and comes back by itself once the box is done.
    EXPECT_THAT(TestInterface::OpenWindows(), ElementsAre("UIRoomList"));
}

TEST_F(Lootbox, ATapOnAFindTellsWhatItIsForAndLeavesTheBoxOpen) {
    Start();
    Show("box", BoxLevel::Normal, {Stack("old_photo", 1)});
    TapAfter(1);
    RunFor(4);
    TapWidget("items/Tile");
    RunFor(0.5);
    EXPECT_THAT(TestInterface::OpenWindows(), ElementsAre("UILootbox", "UIItemHint"));
    EXPECT_FALSE(FindWidget("ItemHint/show")) << "it would lead away from what isn't taken yet";
    // One more tap takes the find and leaves neither the hint nor the box open.
    TapAfter(0.5);
    ExpectQuiet();
    EXPECT_THAT(events, ElementsAre("old_photo 1", "box"));
}
