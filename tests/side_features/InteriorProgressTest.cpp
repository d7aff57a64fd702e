/*
 * Checks how rooms are decorated step by step: which steps are offered, when a room is finished,
 * which rewards are due, and what is saved of it. The fixture writes two rooms, and most tests
 * move them on with Pick, which records a variant for an item. Offers, rewards, the bubble over
 * the house and the button's tween all follow from those recorded variants, the planks held and
 * the player's level. The last tests look at picture names and the reward table alone.
 */
#include "camera/bubbles/BubbleNode.h"
#include "camera/bubbles/Bubbles.h"
#include "engine/scene/Scenes.h"
#include "services/statistics/Statistics.h"
#include "side_features/interiors/AdEvents.h"
#include "side_features/interiors/InteriorController.h"
#include "support/PlayerTest.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// A hall: junk and dust are cleared away, the shelf is built over the junk's place, and so on.
class Interiors : public PlayerTest {
protected:
    // An item shows the default "v0" until something else is picked, and its step counts as done
    // from then on. The hall has five steps for six items, because the books belong to the step of
    // the shelf.
    Interiors() {
        ItemKind("plank");
        ItemKind("prize");
        Data("settings/InteriorData.json", R"({ "rooms": [
            { "name": "hall", "defaultVariant": "v0", "stepChoice": 2,
              "items": [
                { "name": "junk", "variants": ["v0"] }, { "name": "dust", "variants": ["v0"] },
                { "name": "floor", "variants": ["v0", "v1", "v2"] }, { "name": "shelf", "variants": ["v1", "v2"] },
                { "name": "books", "variants": ["v0", "v3", "v4"] }, { "name": "lamp", "variants": ["v0", "v1"] },
              ],
              "buildOrder": [
                { "majorAction": { "item": "junk", "buildMode": false }, "price": { "plank": 1 } },
                { "majorAction": { "item": "floor" }, "price": { "plank": 2 }, "lockedVariants": [{ "variant": "v2", "price": { "plank": 5 } }] },
                { "majorAction": { "item": "dust", "buildMode": false }, "prerequisites": ["junk"] },
                { "majorAction": { "item": "lamp" }, "prerequisites": ["shelf"] },
                { "majorAction": { "item": "shelf" }, "minorActions": [{ "item": "books" }] },
              ],
              "rewards": [{ "stepCount": 1, "items": { "prize": 1 } }, { "stepCount": 3, "items": { "prize": 2 } }, { "stepCount": 5, "items": { "prize": 4, "plank": 1 } }] },
            { "name": "attic", "defaultVariant": "v0", "items": [{ "name": "bed", "variants": ["v0", "v1"] }],
              "buildOrder": [{ "majorAction": { "item": "bed" }, "price": { "plank": 9 } }] },
        ] })");
    }

    static const RoomData& Hall() { return *InteriorData::GetRoom("hall"); }
    static InteriorController& Progress() { return *InteriorController::Current(); }

    static std::vector<std::string> ItemsOf(const std::vector<const BuildStep*>& steps) {
        std::vector<std::string> items;
        for (const BuildStep* step : steps) items.push_back(step->majorAction.item);
        return items;
    }
    static std::vector<std::string> Offered() { return ItemsOf(Progress().GetNextSteps(Hall())); }
    // This neither asks for planks nor takes them, so tests can pick without holding any. Where a
    // price matters, the test removes the planks itself.
    static void Pick(const std::string& item, const std::string& variant) {
        Progress().PickVariant(Hall(), item, variant);
    }
};

TEST_F(Interiors, OfferWhatCanBeDoneNowAndNeverMixBuildingWithClearing) {
    StartPlayer();
    EXPECT_EQ(Progress().GetFinishedCount(Hall()), 0);
    // The first open step in the build order decides the sort. Here that is clearing, so floor and
    // shelf are left out.
    EXPECT_THAT(Offered(), ElementsAre("junk")) << "the floor would be built, and the dust lies below the junk";
    Pick("junk", "");
    // Now the floor is first, so building is offered and the dust is passed over although it is
    // free.
    EXPECT_THAT(Offered(), ElementsAre("floor", "shelf")) << "the lamp stands on the shelf";
    EXPECT_THAT(ItemsOf(Progress().GetRepeatableSteps(Hall())), IsEmpty());
    Pick("floor", "v1");
    EXPECT_THAT(Offered(), ElementsAre("dust")) << "now it comes first, and is cleared away";
    Pick("dust", "");
    EXPECT_THAT(Offered(), ElementsAre("shelf"));
    Pick("shelf", "v1");
    EXPECT_THAT(Offered(), ElementsAre("lamp", "shelf")) << "the shelf waits for its books";
    // The books stand at the default already, so the upgrade is the next variant in their list.
    Pick("books", Hall().GetMinorUpgrade("books"));
    EXPECT_EQ(Progress().GetItemState("hall", "books"), "v3");
    Pick("lamp", "v1");
    EXPECT_TRUE(Progress().IsFinished(Hall()));
    // Steps that can be repeated need at least two variants besides the default: floor and shelf
    // have v1 and v2, the lamp only v1. What was cleared away doesn't come back.
    EXPECT_THAT(ItemsOf(Progress().GetRepeatableSteps(Hall())), ElementsAre("floor", "shelf"))
        << "one lamp is no choice";
}

TEST_F(Interiors, PayEachRewardOnceAndReportIt) {
    StartPlayer();
    // The handler can't capture, so the list is static and has to be emptied before use.
    static std::vector<std::string> told;
    told.clear();
    interiors::AdEvents::SubscribeEvents();
    Statistics::OnEvent.Add<[](std::string_view event, int, std::span<const std::string> data) {
        told.push_back(Format("{0} {1}", event, data.empty() ? "" : data[0]));
    }>();
    Progress().TryStartRoom("hall");
    // No step is done yet, so even the first mark is out of reach.
    EXPECT_FALSE(Progress().GiveReward("hall", {}));
    EXPECT_EQ(Count("prize"), 0);

    Pick("junk", "");
    Progress().UnlockVariant(Hall(), "floor", "v2", LockType::price);
    Pick("floor", "v2");
    EXPECT_FALSE(Progress().RewardCollected("hall", 2));
    Progress().GiveReward("hall", {});
    // A call pays one mark at most. With two steps done only the mark at 1 is reached, so the
    // second call gives nothing and reports nothing.
    Progress().GiveReward("hall", {});
    EXPECT_EQ(Count("prize"), 1) << "the next mark is at 3 steps";
    EXPECT_TRUE(Progress().RewardCollected("hall", 2));
    // Clearing is recorded as an empty variant, which is why its reports end in an underscore. The
    // text is compared as a string because two pointers to equal literals need not be equal.
    for (const char* item : {"dust", "shelf", "books", "lamp"}) Pick(item, item == std::string("dust") ? "" : "v1");
    // Two marks are left, worth 2 and 4, and with the 1 from before that makes 7. The other two
    // calls find nothing to pay.
    for (int i = 0; i < 4; ++i) Progress().GiveReward("hall", {});
    EXPECT_EQ(Count("prize"), 7);
    EXPECT_FALSE(Progress().RewardAvailable("hall"));
    EXPECT_THAT(told, ElementsAre("ROOM_PICK hall_junk_", "ROOM_UNLOCK hall_floor_v2_price", "ROOM_PICK hall_floor_v2",
                                  "ROOM_GIFT_1 hall", "ROOM_PICK hall_dust_", "ROOM_PICK hall_shelf_v1",
                                  "ROOM_PICK hall_books_v1", "ROOM_PICK hall_lamp_v1", "ROOM_GIFT_2 hall",
                                  "ROOM_GIFT_3 hall"));
}

TEST_F(Interiors, ShowTheFirstRoomInWhichSomethingCanBeDone) {
    StartPlayer();
    EXPECT_EQ(Progress().GetRoomWithCompletableAction(), nullptr);
    // The only step open is the junk, for one plank. The dust costs nothing but waits for the
    // junk.
    Give("plank", 1);
    EXPECT_EQ(Progress().GetRoomWithCompletableAction(), &Hall());
    EXPECT_FALSE(InteriorController::CanAffordStep()) << "not at this level";
    Me().SetLevel(7);
    EXPECT_TRUE(InteriorController::CanAffordStep());
    EXPECT_EQ(Progress().GetRoomWithPresent(), nullptr);
    Pick("junk", "");
    EXPECT_EQ(Progress().GetRoomWithPresent(), &Hall());
    // The dust gets "v1" as well, which it doesn't have in its list. It counts as cleared all the
    // same, because that differs from the default.
    for (const char* item : {"dust", "floor", "shelf", "books", "lamp"}) Pick(item, "v1");
    EXPECT_EQ(Progress().GetUncompletedRoom()->name, "attic");
    // Only the plank from before is left.
    EXPECT_FALSE(InteriorController::CanAffordStep()) << "the bed costs 9";
}

TEST_F(Interiors, TellTheirHouseAndTheirButtonWhenAStepCanBePaid) {
    // The tween is switched off and rests at scale 1. A scale of 2 therefore means that the
    // controller has set it going.
    StartPlayer(R"({ "use": "services/Bubbles" }, { "name": "house", "interiorBubble": { "customIcon": "rooms_couch" } },
        { "name": "button", "tweenScale": { "enabled": false, "to": 2 },
          "interiorTweenController": { "_tweeners": ["#."] } })");
    Me().SetLevel(7);
    SceneObject& button = *Scenes::FindInAnyScene("button");
    // A node alone is not enough, since it can be there with no group or with an empty one.
    auto hasBubble = [] {
        BubbleNode* node = Bubbles::GetBubbleNode(Scenes::FindInAnyScene("house"));
        return node->Count() > 0 && node->GroupAt(0)->Count() > 0;
    };
    RunFor(1);
    EXPECT_FALSE(hasBubble());
    EXPECT_EQ(button.LocalScale().x, 1);
    Give("plank", 1);
    RunFor(1);
    EXPECT_TRUE(hasBubble());
    EXPECT_EQ(button.LocalScale().x, 2);
    Items().RemoveItem(ItemId("plank"), 1);
    RunFor(1);
    EXPECT_FALSE(hasBubble());
    EXPECT_EQ(button.LocalScale().x, 1);
    VisitFriend();
    Give("plank", 1);
    RunFor(1);
    EXPECT_FALSE(hasBubble()) << "that is a friend's house";
    EXPECT_EQ(button.LocalScale().x, 1) << "and there is nothing to decorate for him";
}

TEST_F(Interiors, LetTheirButtonRestOnceTheLastStepIsPaid) {
    StartPlayer(R"({ "name": "button", "tweenScale": { "enabled": false, "to": 2 },
                     "interiorTweenController": { "_tweeners": ["#."] } })");
    Me().SetLevel(7);
    Progress().TryStartRoom("hall");
    for (const char* item : {"junk", "dust", "floor", "shelf", "books", "lamp"}) Pick(item, "v1");
    Progress().TryStartRoom("attic");
    // Twice the price of the bed. After 9 are taken away 9 remain, so the button can't come to
    // rest for want of planks, only because no step is left.
    Give("plank", 18);
    RunFor(1);
    EXPECT_EQ(Scenes::FindInAnyScene("button")->LocalScale().x, 2);
    Items().RemoveItem(ItemId("plank"), 9);
    Progress().PickVariant(*InteriorData::GetRoom("attic"), "bed", "v1");
    RunFor(0.5);
    EXPECT_EQ(Scenes::FindInAnyScene("button")->LocalScale().x, 1);
}

TEST_F(Interiors, KeepRoomsAndUnlocksThroughARestart) {
    StartPlayer();
    Progress().TryStartRoom("hall");
    Pick("junk", "");
    Pick("floor", "v1");
    Progress().UnlockVariant(Hall(), "floor", "v2", LockType::price);
    Progress().GiveReward("hall", {});
    Restart();
    // The empty text means cleared and must be told from an item never touched, which reads as the
    // default, like the dust below.
    EXPECT_EQ(Progress().GetItemState("hall", "junk"), "");
    EXPECT_EQ(Progress().GetItemState("hall", "floor"), "v1");
    EXPECT_EQ(Progress().GetItemState("hall", "dust"), "v0");
    // Null means that no lock is left on the variant.
    EXPECT_EQ(Progress().ItemVariantUnlock("hall", Hall().buildOrder[1], "v2"), nullptr);
    // Two steps are done and only the mark at 1 is paid.
    EXPECT_FALSE(Progress().RewardCollected("hall", 3)) << "the next one comes at 3";
    EXPECT_TRUE(Progress().RewardCollected("hall", 2));
    EXPECT_FALSE(Progress().RoomGotProgress("attic"));
}

TEST_F(Interiors, ReadWhatIsSoundOfADamagedSection) {
    StartPlayer();
    // The damage is skipped entry by entry: the list given for the floor leaves it at its default,
    // the two bad unlocks don't stop the third, and the huge negative step reads as nothing paid.
    // A number in place of a room is no progress, and a room that isn't in the data does no harm.
    LoadWith({{"room", R"({ "hall": { "state": { "junk": "", "floor": ["v1"], "lamp": "v1" },
            "unlock": [7, { "item": "floor" }, { "item": "floor", "var": "v2" }], "lastRewardingStep": -1e300 },
        "attic": 12, "cellar": { "state": {} } })"}});
    ASSERT_TRUE(Me().Loaded());
    EXPECT_EQ(Progress().GetItemState("hall", "lamp"), "v1");
    EXPECT_EQ(Progress().GetItemState("hall", "floor"), "v0");
    EXPECT_EQ(Progress().ItemVariantUnlock("hall", Hall().buildOrder[1], "v2"), nullptr);
    EXPECT_FALSE(Progress().RewardCollected("hall", 1));
    EXPECT_FALSE(Progress().RoomGotProgress("attic"));

    // Unlike the number above, null counts as a room that was begun.
    LoadWith({{"room", R"({ "attic": null, "hall": { "state": { "floor": "v2" }, "reward": true } })"}});
    EXPECT_FALSE(Progress().RewardAvailable("hall")) << "the older form: all is paid";
    EXPECT_TRUE(Progress().RoomGotProgress("attic"));
    // An empty section must clear what the load before it left behind.
    LoadWith({{"room", ""}});
    EXPECT_FALSE(Progress().RoomGotProgress("hall")) << "that was another profile's";
}

TEST_F(Interiors, TellSlotsFromTheNamesOfPictures) {
    struct Case {
        const char *picture, *part, *item;
    };
    // The variant is dropped from both names, and the part number stays in the slot but not in the
    // item. In "old_p_v2" the p has no number, so it belongs to the name.
    for (const Case& c : {Case{"hall_sofa_v1", "hall_sofa", "hall_sofa"}, Case{"sofa_vred_p2", "sofa_p2", "sofa"},
                          Case{"sofa_v1_part12", "sofa_part12", "sofa"}, Case{"old_p_v2", "old_p", "old_p"}}) {
        RoomSlot slot(c.picture);
        EXPECT_EQ(slot.part, c.part) << c.picture;
        EXPECT_EQ(slot.item, c.item) << c.picture;
    }
    // Without a variant the name is reported as wrong, but the item is still found.
    EXPECT_EQ(RoomSlot("red_sofa_p1").item, "red_sofa");
    EXPECT_TRUE(TookOneError("Wrong name structure! red_sofa_p1"));
}

TEST_F(Interiors, FindTheRewardOfAMark) {
    StartPlayer();
    // The marks are shares of the five steps. The second lies at 3 / 5 = 0.6, and 0.61 is near
    // enough to find it, while 0.4 is two steps, where there is no mark.
    EXPECT_EQ(Hall().GetReward(0.61f), &Hall().rewards[1].items);
    EXPECT_EQ(Hall().GetReward(0.4f), nullptr);
    // What is left after step 1 is prize 2, prize 4 and plank 1, three entries. Merged, the prizes
    // become one entry of 6.
    EXPECT_EQ(Hall().GetRemainingReward(1, false).size(), 3u);
    const ItemList merged = Hall().GetRemainingReward(1, true);
    ASSERT_EQ(merged.size(), 2u);
    EXPECT_EQ(merged[0].Count(), 6);
}

}
