/*
 * Follows the level-up window from a gain of experience to the taking of the rewards, including
 * gains cut off by a reload or restart. The fixture replaces the entity tables with a tiny set
 * whose news and rewards can be worked out by hand. Levels reach the window either through the
 * player's experience and events or through a direct Show, and Take closes it, which lets the next
 * waiting level have its turn. Tiles turns a list into strings to compare.
 */
#include "economy/experience/PlayerExperience.h"
#include "economy/shop/NewsReport.h"
#include "engine/ui/Text.h"
#include "support/EntityTest.h"
#include "support/TestCounters.h"
#include "support/TestInterface.h"
#include "support/TestSocial.h"
#include "ui/lists/GUIList.h"
#include "ui_widgets/tiles/BadgeItemPrefab.h"
#include "windows/level_up/UILevelUpInterface.h"

namespace {

using TestInterface::Settle;
using Texts = std::vector<std::string>;

double coinsShown = 0;

// Adds up the coins when the event reports them as shown, and passes over other items.
void HearShown(Player&, int id, double count, SceneObject*, DisplayType, bool) {
    if (id == Item::CoinID()) coinsShown += count;
}

class LevelUpWindow : public EntityTest {
protected:
    LevelUpWindow() {
        // Hides the entity tables so that the news holds just what is defined below.
        HideData("tables/entities");
        EntityKind("rosa", R"({ "prefab": "characters/Rosa" })");
        ItemKind("tart");
        // Level 2 brings the oven to the shop and level 3 its tart; coins as a product make no
        // news.
        EntityKind("oven", R"({ "components": { "SHOP": { "shopPacks": [ { "level": 2 } ] },
            "JOB": { "RecipeList": [ { "Item": "tart", "Level": 3 }, { "Item": "coins", "Level": 3 } ] } } })");
        // Level 2 raises the limit from 2 to 5, which the news shows as +3. The pack of level 3
        // names no limit, and its tile has no number.
        EntityKind("hut", R"({ "components": { "SHOP": { "shopPacks": [
            { "maxSelfCount": 2 }, { "level": 2, "maxSelfCount": 5 }, { "level": 3 } ] } } })");
        Data("settings/PlayerSettings.json", R"({ "SocialLevel": 3 })");
        // L is the level that is left behind: reaching 2 gives 10 coins and no gems, reaching 3
        // gives 20 coins and 1 gem.
        Data("settings/PlayerExperience.json", R"({ "levels": [ { "RewardDynamicList": [
            { "item": "coins", "count": "10 * L" }, { "item": "gems", "count": "L - 1" } ] } ] })");
        StartPlayer(TestInterface::With(R"({ "use": "windows/LevelUp" })", TestCounters));
        Settle();
    }

    static bool IsOpen() { return !TestInterface::OpenWindows().empty(); }
    static void Take() { TapWidget("LevelUp/take"), Settle(); }

    // Each as its kind and all the texts that it shows.
    static Texts Tiles(std::string_view list) {
        Texts tiles;
        for (ItemPrefab* tile : WidgetAt(list).GetComponentsBelow<ItemPrefab>()) {
            tiles.push_back(tile->Entry()->Name());
            for (Text* text : tile->GetObject().GetComponentsBelow<Text>()) tiles.back() += " " + text->GetText();
        }
        return tiles;
    }

    TestSocial network;
};

TEST_F(LevelUpWindow, EachLevelOfOneGainGetsItsTurnAndTheRewardsFlyAfterwards) {
    PlayerItems::ItemUpdatedEventEndGlobal.Add<&HearShown>();
    Items().AddItem(Item::ExperienceID(), 310, nullptr, ProcessMethod::NoCheck);
    ASSERT_TRUE(RunUntil(IsOpen));
    RunFor(5);
    EXPECT_EQ(TextOf("LevelUp/star/number"), "2");
    EXPECT_EQ(TextOf("LevelUp/speech/line"), Language::Get("level_up_line_2"));
    EXPECT_EQ(Tiles("LevelUp/rewards"), Texts{"coins 10"});
    EXPECT_EQ(Tiles("LevelUp/news"), (Texts{"oven New", "hut +3"}));
    EXPECT_TRUE(NewsReport::IsNewEntity(&Kind("oven")));
    // No coins count as shown while the window is open; the first taking releases those of both
    // levels, 10 + 20.
    EXPECT_EQ(coinsShown, 0);
    EXPECT_EQ(AllocationsIn([] { Frames(10); }), 0u);

    Take();
    EXPECT_EQ(coinsShown, 30);
    ASSERT_TRUE(RunUntil(IsOpen));
    RunFor(1);
    EXPECT_EQ(TextOf("LevelUp/star/number"), "3");
    EXPECT_EQ(Tiles("LevelUp/news"), (Texts{"tart New", "hut"}));

    Take();
    EXPECT_FALSE(RunUntil(IsOpen, 3));
}

TEST_F(LevelUpWindow, LevelsAnnouncedTogetherDoNotSwallowEachOther) {
    // Both calls come before a window is up, so the second level has to wait for its turn.
    for (int level : {2, 3}) Player::OnLevelUpAnimationCall(Me(), level);
    for (std::string_view level : {"2", "3"}) {
        ASSERT_TRUE(RunUntil(IsOpen));
        Settle();
        EXPECT_EQ(TextOf("LevelUp/star/number"), level);
        Take();
    }
}

TEST_F(LevelUpWindow, LevelsThatALoadOvertookAreShownAfterIt) {
    Items().AddItem(Item::ExperienceID(), 310, nullptr, ProcessMethod::NoCheck);
    // Reloaded before a window appears, the two levels come back as one, with their rewards
    // merged.
    SaveAndReload();
    ASSERT_TRUE(RunUntil(IsOpen));
    Settle();
    EXPECT_EQ(Tiles("LevelUp/rewards"), (Texts{"coins 30", "gems 1"}));
    Take();

    Items().AddItem(Item::ExperienceID(), 310, nullptr, ProcessMethod::NoCheck);
    Restart();
    ASSERT_TRUE(RunUntil(IsOpen));
    Settle();
    EXPECT_EQ(TextOf("LevelUp/star/number"), "4");
    // Having been shown is enough: level 4 was not taken, yet it doesn't come back after another
    // restart.
    Restart();
    EXPECT_FALSE(RunUntil(IsOpen, 3));
}

TEST_F(LevelUpWindow, ARangeMergesTheRewardsAndLinesUpTheNews) {
    UILevelUpInterface::Show(2, 4);
    Settle();
    // The three levels add up to 10 + 20 + 30 coins and 0 + 1 + 2 gems.
    EXPECT_EQ(Tiles("LevelUp/rewards"), (Texts{"coins 60", "gems 3"}));
    EXPECT_EQ(Tiles("LevelUp/news"), (Texts{"oven New", "hut +3", "tart New", "hut"}));
    Take();

    Me().SetLevel(40);
    UILevelUpInterface::Show();
    Settle();
    EXPECT_EQ(Tiles("LevelUp/rewards"), (Texts{"coins 390", "gems 38"}));
    EXPECT_EQ(TextOf("LevelUp/speech/line"), Language::Get("level_up_line"));
    EXPECT_FALSE(FindWidget("LevelUp/news"));
    // The second showing replaces the portrait of the first instead of adding to it.
    EXPECT_EQ(WidgetAt("LevelUp/portrait").Children().size(), 1u);
}

TEST_F(LevelUpWindow, PostsOnlyFromTheSocialLevelOnAndWhileTicked) {
    auto show = [](int level) { Me().SetLevel(level), UILevelUpInterface::Show(), Settle(); };

    show(2);
    EXPECT_FALSE(FindWidget("LevelUp/logIn") || FindWidget("LevelUp/share"));
    Take();
    show(3);
    TapWidget("LevelUp/logIn");
    EXPECT_FALSE(FindWidget("LevelUp/logIn"));
    Take();
    show(4);
    TapWidget("LevelUp/share/box");
    Take();
    // Level 2 lies below the social level of 3 and the box was unticked at level 4, so level 3
    // alone was posted.
    ASSERT_EQ(network.links.size(), 1u);
    EXPECT_EQ(network.links[0].title, "Level 3!");
}

}
