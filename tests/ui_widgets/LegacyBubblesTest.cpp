#include "camera/bubbles/BubbleIcon.h"
#include "camera/bubbles/BubbleNode.h"
#include "core/Icons.h"
#include "economy/production/EntityDrop.h"
#include "engine/ui/Text.h"
#include "support/MapObjectTest.h"
#include "ui/lists/GUIItem.h"
#include "ui_widgets/bubbles/BubbleButton.h"
#include "ui_widgets/bubbles/legacy/BubblesObsolete.h"
#include "ui_widgets/bubbles/legacy/HouseHintBubble.h"
#include "ui_widgets/bubbles/legacy/ItemBubble.h"
#include "ui_widgets/bubbles/legacy/ItemProgressBubble.h"
#include "ui_widgets/tiles/DragItemPrefab.h"

namespace {

class LegacyBubblesTest : public MapObjectTest {
protected:
    void SetUp() override {
        ItemKind("bun");
        EntityKind("oven", R"({ "behaviour": { "is": "EntityProducer" }, "prefab": { "use": "world/Standing" },
            "components": { "MAP": { "Size": [1, 1, 1] }, "JOB": { "RecipeList": [{ "Item": { "bun": 5 } }] } } })");
        StartOnMap(R"({ "use": "services/Bubbles" },
            { "bubblesObsolete": { "BubbleButtonIconPrefab": "bubbles/Button", "BubbleIconPrefab": "bubbles/Icon" } })");
        Create("oven", {0.5f, 0, 0.5f});
    }
    static EntityBase& Oven() { return Find("oven"); }
    // With the children "a" and "b", which are texts, and "image" and "picture".
    template <class T> T& OverOven(std::string_view members) {
        return *Oven().GetBubbleNode()->GroupAdd("hint")->AddExisting(&Build<T>(Format(
            R"({ "parts": [{ "is": "{0}", {1} }], "canvas": { "world": true }, "children": [
                { "name": "a", "frame": {}, "text": {} }, { "name": "b", "frame": {}, "text": {} },
                { "name": "image", "frame": {}, "image": {} }, { "name": "picture", "spriteRenderer": {} }] })",
            TypeName<T>(), members)));
    }
    static void DragOven() {
        Map::Instance()->StartDrag(&ViewOf(Oven()));
        Map::Instance()->DragAccept(true);
        Frames(2);
    }
};

TEST_F(LegacyBubblesTest, TheFactoryKeepsItsGroupsAndFindsAPairsButtons) {
    SceneObject* root = Oven().ViewGameObject();
    Ref<BubbleGroup> cancel = BubblesObsolete::ShowCancel(root, {});
    EXPECT_EQ(BubblesObsolete::ShowCancel(root, {}), cancel.Get());
    EXPECT_FALSE(BubblesObsolete::GetConfirmBubble(root));

    std::string tapped;
    BubblesObsolete::ShowIcon(root, Icons::ok, Callback<>([&] { tapped += "ok "; }))
        ->AddExisting(BubblesObsolete::BButton(Icons::cancel, Callback<>([&] { tapped += "cancel"; })));
    BubblesObsolete::GetConfirmBubble(root)->OnTap();
    BubblesObsolete::GetCancelBubble(root)->OnTap();
    EXPECT_EQ(tapped, "ok cancel");

    Ref<BubbleGroup> passing = BubblesObsolete::ShowIcon(root, Icons::time, 2);
    RunFor(1.9);
    EXPECT_TRUE(passing);
    RunFor(1);
    EXPECT_FALSE(passing);
}

TEST_F(LegacyBubblesTest, ProgressFollowsThePlayersCount) {
    Give("bun", 2);
    OverOven<ItemProgressBubble>(R"("CountText": "#a", "ItemImage": "#picture")").Init(Stack("bun", 3), {});
    EXPECT_EQ(TextOf("hint/a"), "2/3");
    EXPECT_EQ(WidgetAt<Text>("hint/a").GetColor(), GUIItem::BadColor());
    Give("bun", 1);
    EXPECT_EQ(TextOf("hint/a"), "3/3");
    EXPECT_EQ(WidgetAt<Text>("hint/a").GetColor(), GUIItem::GoodColor());
}

TEST_F(LegacyBubblesTest, AHouseHintShowsTheYieldUntilTheDragEnds) {
    Ref hint = &OverOven<HouseHintBubble>(R"("icon": "#image", "textProfit": "#a", "textBonus": "#b")");
    hint->Set(*Oven().ViewObject());
    EXPECT_EQ(TextOf("hint/a") + TextOf("hint/b"), "5+0%");
    hint->SetHouseInfo(EntityDrop(Stack("bun", 3).Data(), 3), {{ItemId("bun"), 1.5}});
    EXPECT_EQ(TextOf("hint/a") + TextOf("hint/b"), "4+50%");
    DragOven();
    EXPECT_FALSE(hint);
}

TEST_F(LegacyBubblesTest, AnItemBubbleGoesWithItsOwnKindOfDrag) {
    const char* members = R"("icon": "#image", "textMesh": "#a", "panesTransform": "#b")";
    Ref bubble = &OverOven<ItemBubble>(members);
    bubble->SetReciept(2, nullptr);
    DragOven();
    EXPECT_TRUE(bubble);
    DragItemPrefab::OnDragEnd(0, false);
    Frames(2);
    EXPECT_FALSE(bubble);

    bubble = &OverOven<ItemBubble>(members);
    bubble->Set(0.25f, nullptr);
    DragOven();
    EXPECT_FALSE(bubble);
}

}
