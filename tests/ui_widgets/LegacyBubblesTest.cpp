/*
 * Checks the older bubbles that hang over objects of the map: the factory that makes and finds
 * them, the balloon, and the bubbles for confirming, progress, yield and items. SetUp places an
 * oven on a map, and most tests attach their bubbles to its bubble node, directly or through the
 * factory. Many checks concern lifetime: a Ref to a bubble or group turns false once its object is
 * gone, so tests hold a Ref, run time or a drag, and ask it again.
 */
#include "camera/bubbles/BubbleFill.h"
#include "camera/bubbles/BubbleIcon.h"
#include "camera/bubbles/BubbleNode.h"
#include "camera/bubbles/BubbleText.h"
#include "core/Icons.h"
#include "economy/production/EntityDrop.h"
#include "engine/anim/Animator.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "entities/producers/AnimalBubble.h"
#include "entities/producers/EntityYard.h"
#include "support/MapObjectTest.h"
#include "ui/lists/GUIItem.h"
#include "ui_widgets/bubbles/BubbleButton.h"
#include "ui_widgets/bubbles/legacy/BalloonBubble.h"
#include "ui_widgets/bubbles/legacy/BubblesObsolete.h"
#include "ui_widgets/bubbles/legacy/ConfirmBubble.h"
#include "ui_widgets/bubbles/legacy/HouseHintBubble.h"
#include "ui_widgets/bubbles/legacy/ItemBubble.h"
#include "ui_widgets/bubbles/legacy/ItemProgressBubble.h"
#include "ui_widgets/tiles/DragItemPrefab.h"

namespace {

class LegacyBubblesTest : public MapObjectTest {
protected:
    // Kinds and templates have to be registered before StartOnMap, whose bubble service names
    // "Drop" and "Sleeper" as prefabs, and before the oven is created. The oven's only recipe
    // yields five buns, a number the house hint shows later.
    void SetUp() override {
        ItemKind("bun");
        EntityKind("oven", R"({ "behaviour": { "is": "EntityProducer" }, "prefab": { "use": "world/Standing" },
            "components": { "MAP": { "Size": [1, 1, 1] }, "JOB": { "RecipeList": [{ "Item": { "bun": 5 } }] } } })");
        Data("templates/Drop.json", R"({ "use": "bubbles/Icon",
            "set": { "Animator.controller": { "states": { "off": null, "start": null, "on": null } } } })");
        Data("templates/Sleeper.json", R"({ "children": [{ "name": "z", "animator": {}, "randomAnimator": {} }] })");
        StartOnMap(R"({ "use": "services/Bubbles" }, { "bubblesObsolete": {
            "BubbleButtonIconPrefab": "bubbles/Button", "BubbleIconPrefab": "bubbles/Icon", "BubbleDropPrefab": "Drop",
            "BubbleCustomButtonPrefab": "bubbles/Button", "BubbleProgressPrefab": "bubbles/Progress",
            "BubbleText": "bubbles/Text", "BubbleClock": "bubbles/Clock", "BubbleSmile": "bubbles/Smile",
            "ZzzBubblePrefab": "Sleeper", "AnimalBubble": "bubbles/Animal", "BubbleShinePrefab": "Sleeper" } })");
        Create("oven", {0.5f, 0, 0.5f});
    }
    static EntityBase& Oven() { return Find("oven"); }
    // With the children "a" and "b", which are texts, and "image" and "picture".
    template <class T> T& OverOven(std::string_view members) {
        // The type's name becomes the component and the given members its fields, which refer to
        // the children as "#a" or "#image". The group is called "hint", so tests read the texts as
        // "hint/a" and "hint/b".
        return *Oven().GetBubbleNode()->GroupAdd("hint")->AddExisting(&Build<T>(Format(
            R"({ "parts": [{ "is": "{0}", {1} }], "canvas": { "world": true }, "children": [
                { "name": "a", "frame": {}, "text": {} }, { "name": "b", "frame": {}, "text": {} },
                { "name": "image", "frame": {}, "image": {} }, { "name": "picture", "spriteRenderer": {} }] })",
            TypeName<T>(), members)));
    }
    // Drops the oven as an accepted drag on the map. The two frames afterwards let bubbles that
    // end with the drag disappear before they are checked.
    static void DragOven() {
        Map::Instance()->StartDrag(&ViewOf(Oven()));
        Map::Instance()->DragAccept(true);
        Frames(2);
    }
};

TEST_F(LegacyBubblesTest, TheFactoryKeepsItsGroupsAndFindsAPairsButtons) {
    SceneObject* root = Oven().ViewGameObject();
    Ref<BubbleGroup> cancel = BubblesObsolete::ShowCancel(root, {});
    // A second request over the same object must return the group that is already there and not
    // stack another. With only a cancel button in it, no confirm button may be found.
    EXPECT_EQ(BubblesObsolete::ShowCancel(root, {}), cancel.Get());
    EXPECT_FALSE(BubblesObsolete::GetConfirmBubble(root));

    std::string tapped;
    // The pair is one group: an ok icon and a cancel button added to it. Each is then found
    // through the root object and must call its own action.
    BubblesObsolete::ShowIcon(root, Icons::ok, Callback<>([&] { tapped += "ok "; }))
        ->AddExisting(BubblesObsolete::BButton(Icons::cancel, Callback<>([&] { tapped += "cancel"; })));
    BubblesObsolete::GetConfirmBubble(root)->OnTap();
    BubblesObsolete::GetCancelBubble(root)->OnTap();
    EXPECT_EQ(tapped, "ok cancel");

    Ref<BubbleGroup> passing = BubblesObsolete::ShowIcon(root, Icons::time, 2);
    // The group was given 2 seconds: it still lives at 1.9 and must be gone at 2.9, which leaves
    // time for it to close.
    RunFor(1.9);
    EXPECT_TRUE(passing);
    RunFor(1);
    EXPECT_FALSE(passing);
}

TEST_F(LegacyBubblesTest, WhatTheFactoryMakesWorksOnInItsGroup) {
    using Factory = BubblesObsolete;
    // The progress bubble is bound to this event when it is made, before it belongs to a group.
    // The event is raised only after grouping, to show that the link still holds.
    Event<float> progress;
    BubbleIcon* drop = Factory::BDrop(Icons::ok);
    BubbleFill* fill = Factory::BProgress(progress);
    BubbleText* text = Factory::BText(0.25f);
    Bubble* sleeper = Factory::BZzz(3, 0.5f);
    // The bubbles are made loose and handed over together; all eight have to be in the group after
    // 1.1 seconds.
    BubbleGroup* group =
        Bubbles::ShowCustom(Oven().GetBubbleNode(), {drop, fill, text, sleeper, Factory::BClock(), Factory::BSmile(),
                                                     Factory::BCustom(Icons::flip),
                                                     Factory::BAnimal(&Create<EntityYard>("chicken_coop", {6, 0, 6}))});
    progress(0.5f);
    RunFor(1.1);
    EXPECT_EQ(group->Count(), 8);
    EXPECT_TRUE(drop->GetComponent<Animator>()->CurrentState().IsName("on"));
    EXPECT_EQ(fill->GetObject().GetComponentsBelow<Image>().back()->FillAmount(), 0.5f);
    // The factory took the fraction 0.25 and shows it as a signed percentage.
    EXPECT_EQ(text->GetObject().GetComponentBelow<Text>()->GetText(), "+25%");
    EXPECT_EQ(sleeper->GetObject().FindChild("z")->LocalScale(), Vector3(0.5f));

    SceneObject* root = Oven().ViewGameObject();
    EXPECT_EQ(Factory::ShowShine(root)->Parent(), root);
    Ref<BubbleGroup> confirm = Factory::ShowConfirm(root, {});
    RunFor(0.5);
    // After half a second the confirm group has come to rest at a height of 1.15. HideConfirm then
    // gets a second to remove it.
    EXPECT_FLOAT_EQ(confirm->GetObject().LocalPosition().y, 1.15f);
    Factory::HideConfirm(root);
    RunFor(1);
    EXPECT_FALSE(confirm);
}

TEST_F(LegacyBubblesTest, ABalloonRisesFromTheGroundUntilItIsStopped) {
    // In no group, which would take the object along when its last bubble is gone.
    auto& balloon = Build<BalloonBubble>(R"({ "children": [{ "name": "picture", "spriteRenderer": {} }],
        "parts": [{ "is": "BalloonBubble", "sprite": ["bread", "cake", "fries"], "image": "#picture" }] })");
    SceneObject& object = balloon.GetObject();
    // Each flight reaches about 3 in one second. The second one shows that Reset starts again from
    // the ground, as a balloon that went on from its old height would be well above 3.
    for (int flight = 0; flight < 2; ++flight) {
        balloon.Reset();
        RunFor(1);
        EXPECT_NEAR(object.LocalPosition().y, 3, 0.1);
    }
    EXPECT_TRUE(object.GetComponentBelow<SpriteRenderer>()->GetSprite());
    // After the stop another second must add almost nothing, so the height stays near 3.
    balloon.StopBaloon();
    RunFor(1);
    EXPECT_NEAR(object.LocalPosition().y, 3, 0.15);
}

TEST_F(LegacyBubblesTest, AConfirmBubblesButtonsReachItsActions) {
    auto& bubble = Build<ConfirmBubble>(R"({ "parts": ["ConfirmBubble"], "children": [
        { "name": "yes", "frame": {}, "button": { "onClick": "Confirm" } },
        { "name": "no", "frame": {}, "button": { "onClick": "Cancel" } } ] })");
    std::string answers;
    bubble.Set(Callback<>([&] { answers += "yes "; }), Callback<>([&] { answers += "no"; }));
    // The buttons are clicked in the order of the children, so "yes no" also shows that the two
    // actions are not swapped.
    for (Button* button : bubble.GetObject().GetComponentsBelow<Button>()) button->Click();
    EXPECT_EQ(answers, "yes no");
}

TEST_F(LegacyBubblesTest, ProgressFollowsThePlayersCount) {
    Give("bun", 2);
    OverOven<ItemProgressBubble>(R"("CountText": "#a", "ItemImage": "#picture")").Init(Stack("bun", 3), {});
    EXPECT_EQ(TextOf("hint/a"), "2/3");
    EXPECT_EQ(WidgetAt<Text>("hint/a").GetColor(), GUIItem::BadColor());
    // The third bun has to change both text and colour without another Init.
    Give("bun", 1);
    EXPECT_EQ(TextOf("hint/a"), "3/3");
    EXPECT_EQ(WidgetAt<Text>("hint/a").GetColor(), GUIItem::GoodColor());
}

TEST_F(LegacyBubblesTest, AHouseHintShowsTheYieldUntilTheDragEnds) {
    Ref hint = &OverOven<HouseHintBubble>(R"("icon": "#image", "textProfit": "#a", "textBonus": "#b")");
    hint->Set(*Oven().ViewObject());
    // The two texts are read as one: "5" from the oven's recipe and "+0%", as no bonus applies.
    EXPECT_EQ(TextOf("hint/a") + TextOf("hint/b"), "5+0%");
    // Three buns times 1.5 make 4.5, which is shown as 4, and the factor itself appears as "+50%".
    hint->SetHouseInfo(EntityDrop(Stack("bun", 3).Data(), 3), {{ItemId("bun"), 1.5}});
    EXPECT_EQ(TextOf("hint/a") + TextOf("hint/b"), "4+50%");
    DragOven();
    EXPECT_FALSE(hint);
}

TEST_F(LegacyBubblesTest, AnItemBubbleGoesWithItsOwnKindOfDrag) {
    const char* members = R"("icon": "#image", "textMesh": "#a", "panesTransform": "#b")";
    Ref bubble = &OverOven<ItemBubble>(members);
    // Filled by SetReciept, the bubble must outlast a drag of the oven on the map and go only when
    // the drag of an item tile ends.
    bubble->SetReciept(2, nullptr);
    DragOven();
    EXPECT_TRUE(bubble);
    DragItemPrefab::OnDragEnd(0, false);
    Frames(2);
    EXPECT_FALSE(bubble);

    bubble = &OverOven<ItemBubble>(members);
    // Filled by Set, the same kind of bubble goes with the drag on the map.
    bubble->Set(0.25f, nullptr);
    DragOven();
    EXPECT_FALSE(bubble);
}

}
