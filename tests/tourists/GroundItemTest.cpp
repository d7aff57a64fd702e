/*
 * Exercises items lying on the map: saving and loading them, picking them up by a tap, and reusing
 * their objects through the pool. Most tests start the game, put an item down with
 * ItemObject::Create and then compare two views of it: the live list ItemObject::Items and the
 * saved text that Saved reads from the "cdt" section. Taps come after a short run of game time,
 * and a picked up object needs about another second before it is gone.
 */
#include "ClickersTest.h"

#include "engine/draw/SpriteRenderer.h"
#include "quests/steps/Tutorial.h"
#include "quests/steps/TutorialStage.h"
#include "tourists/clickers/ItemObject.h"

namespace {

int upgradeOffers = 0;
void CountOffer() { ++upgradeOffers; }

class GroundItems : public ClickersTest {
protected:
    static std::string Saved() { return SavedSection("cdt")["iobj"].ToJson(); }
};

TEST_F(GroundItems, OneWaitsForRoomSurvivesARestartAndIsPickedUpOnce) {
    Start({});
    EXPECT_EQ(Saved(), "null");
    Give("bolt", 99);
    ItemStorage::OnUpgradeRequested.Add<&CountOffer>();
    // Dropped at height 2, but the save below holds just x and z, so the reloaded item is expected
    // at height 0.
    SceneObject& dropped = ItemObject::Create(Stack("bolt", 2), {3.5f, 2, -1})->GetObject();
    RunFor(0.4);
    TapOn(dropped);
    // With 99 bolts in store the two do not fit: the tap leaves the count alone, raises the
    // upgrade event once and keeps the item in the save.
    EXPECT_EQ(Count("bolt"), 99);
    EXPECT_EQ(upgradeOffers, 1);
    EXPECT_EQ(Saved(), Format(R"([{"i":{"n":{0},"c":2.0},"p":{"x":3.5,"z":-1.0}}])", ItemId("bolt")));

    Restart();
    SaveAndReload();
    ASSERT_EQ(ItemObject::Items.size(), 1u);
    ItemObject& lying = *ItemObject::Items[0];
    EXPECT_EQ(lying.GetObject().Position(), Vector3(3.5f, 0, -1));
    EXPECT_EQ(lying.Sprite->GetSprite(), &Sprite::Get("bolt"));
    EXPECT_TRUE(Pool::Of(lying.GetObject()));

    Items().RemoveItem(Stack("bolt", 9));
    RunFor(0.4);
    TapOn(lying.GetObject());
    // A second tap on an item already taken must add nothing: 99 - 9 + 2 = 92, not 94.
    lying.OnTap();
    EXPECT_EQ(Count("bolt"), 92);
    EXPECT_EQ(Saved(), "null");
    RunFor(1.1);
    EXPECT_FALSE(lying.GetObject().IsActive());
}

TEST_F(GroundItems, TheyStayAtHomeDuringAVisit) {
    Start({});
    ItemObject::Create(Stack("bolt", 1), {});
    VisitFriend({{"cdt", SavedSection("cdt").ToJson()}});
    EXPECT_THAT(ItemObject::Items, testing::IsEmpty());
    Me().Save();
    ReturnHome();
    EXPECT_EQ(ItemObject::Items.size(), 1u);
}

TEST_F(GroundItems, AStepLaysOneDownAndThePoolForgetsItsPictureAndFlags) {
    Start({});
    auto& script = Build<Tutorial>(R"({ "parts": ["Tutorial"], "children": [{ "tutorialActionSpawnItem":
        { "Item": { "bolt": 3 }, "Position": [2, 0, 5], "CustomImage": "wheat" } }] })");
    script.Begin();
    ASSERT_EQ(ItemObject::Items.size(), 1u);
    ItemObject* lying = ItemObject::Items[0];
    EXPECT_EQ(lying->GetObject().Position(), Vector3(2, 0, 5));
    EXPECT_EQ(lying->Sprite->GetSprite(), &Sprite::Get("wheat"));
    EXPECT_EQ(script.Stages[0]->Autoname(), "SpawnItem bolt x 3");
    EXPECT_FALSE(script.IsPlaying());
    // An item excluded from saving leaves an empty list, whereas no item at all gives "null" as in
    // the first test.
    lying->IsSaved = false;
    EXPECT_EQ(Saved(), "[]");

    ItemObject::Destroy(lying);
    // Getting the same address back proves the object was reused, which gives the two checks after
    // it their meaning: flag and picture must be set anew.
    ASSERT_EQ(ItemObject::Create(Stack("brick", 1), {}), lying);
    EXPECT_TRUE(lying->IsSaved);
    EXPECT_EQ(lying->Sprite->GetSprite(), &Sprite::Get("brick"));
}

TEST_F(GroundItems, WithoutThePoolOneIsAPlainObject) {
    StartOnMap();
    Ref<ItemObject> plain = ItemObject::Create(Stack("bolt", 2), {});
    EXPECT_EQ(plain->GetObject().Name(), "bolt");
    RunFor(0.4);
    TapOn(plain->GetObject());
    EXPECT_EQ(Count("bolt"), 2);
    RunFor(1.1);
    EXPECT_FALSE(plain);
}

TEST_F(GroundItems, ADamagedListNeitherFloodsTheMapNorLosesAnything) {
    Start({});
    std::string list = Format(
        R"(5, { "i": { "n": 77777, "c": 1 } }, { "i": { "n": {0}, "c": -4 }, "p": { "x": 1e300 } })", ItemId("bolt"));
    // 3 odd entries and 997 coins make 1000. Half of them become objects, yet the section must
    // still save all 1000, so the surplus is not lost.
    for (int i = 0; i < 997; ++i) list += Format(R"(, { "i": { "n": {0}, "c": 1 } })", ItemId("coins"));
    LoadWith({{"cdt", Format(R"({ "iobj": [{0}] })", list)}});
    ASSERT_TRUE(Me().Loaded());
    ASSERT_EQ(ItemObject::Items.size(), 500u);
    EXPECT_EQ(SavedSection("cdt").GetArray("iobj").Count(), 1000u);

    for (int i : {0, 1, 2}) ItemObject::Items[i]->OnTap();
    // The entry with count -4 must not take bolts away, and the one with id 77777 must still be in
    // its place after the tap.
    EXPECT_EQ(Count("bolt"), 0);
    EXPECT_EQ(ItemObject::Items[1]->GetItem().Id(), 77777);
}

}
