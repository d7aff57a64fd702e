/*
 * Follows the seasonal tree through one round: it is bought, hung with two decorations, given
 * another place, left until its boxes are ready and then emptied. Look and Paper read the sprites
 * that are really shown, not the saved state. At the end the counters on the screen are compared
 * with the items he owns.
 */
#include "engine/draw/Sprite.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/ui/Image.h"
#include "play/PlayTest.h"
#include "presentation/drops/DropAnimator.h"
#include "seasonal/tree/EntityChristmasTree.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemDatabase.h"
#include "state/items/PlayerItems.h"
#include "ui/counters/ResourceIndicator.h"

namespace {

class SeasonalTreePlay : public PlayTest {
protected:
    static EntityChristmasTree& Tree() { return *PlayerEntities::Current()->GetEntity<EntityChristmasTree>(); }
    // Needs an open box window, for it reads the sprite of that window's image.
    static std::string Paper() { return WidgetAt<Image>("holder/box").GetSprite()->Name(); }
    // Of the two looks the active one is shown. Null when neither is.
    static Sprite* Look() {
        for (const char* look : {"look1", "look2"})
            if (SceneObject* picture = Tree().ViewGameObject()->FindChild(Format("body/tree/sway/{0}", look));
                picture->IsActive())
                return picture->GetComponent<SpriteRenderer>()->GetSprite();
        return nullptr;
    }
};

}

TEST_F(SeasonalTreePlay, TwoDecorationsBringTwoBoxesAndALevelAnotherLook) {
    Launch(14);
    Buy("seasonal_tree", {8, 0, -13});
    Skip(1000);
    RunFor(1.1);
    Unwrap("seasonal_tree");
    Play("give pine_cone 1\ngive crystal_snowflake 1\nwait 1");
    TapOn(Tree());
    Play(R"(drag SeasonalTree/pine_cone seasonal_tree
            wait 1
            drag SeasonalTree/crystal_snowflake seasonal_tree
            wait 1)");
    // Two decorations fill the two places. The third is bought through the dialog, and that also
    // changes the look.
    EXPECT_FALSE(Tree().GotAvailiableSlot());
    Play("tap SeasonalTree/places/Place:2\nwait 1\ntap Dialog/buttons\nwait 6");
    EXPECT_TRUE(Tree().GotAvailiableSlot());
    EXPECT_EQ(Look()->Name(), "seasonal_tree_2");
    Tidy();

    // Long enough for the boxes to get ready, and it shows that the new look is saved.
    LeaveFor(20'000);
    RunFor(3);
    EXPECT_EQ(Look()->Name(), "seasonal_tree_2");
    Tidy();
    TapOn(Tree());
    EXPECT_EQ(Paper(), "lootbox_normal");
    // A box takes two taps, one to open it and one to go on to the next.
    Play("tap Lootbox/tap\nwait 5\ntap Lootbox/tap\nwait 2");
    EXPECT_EQ(Paper(), "lootbox_legendary");
    Play("tap Lootbox/tap\nwait 5\ntap Lootbox/tap\nwait 10");
    EXPECT_FALSE(FindWidget("Lootbox") || Tree().RewardReady());
    Tidy();
    // After the drops have flown, a counter must show what he really has.
    for (const char* item : {"coins", "gems"})
        EXPECT_EQ(WidgetAt<ResourceIndicator>(Format("money/{0}", item)).Value(), Count(item)) << item;
    const int timber = ItemDatabase::Instance()["timber"]->id;
    EXPECT_EQ(DropAnimator::Instance()->GetIndicator(timber)->Value(),
              PlayerItems::Current()->GetStorage(timber).CurrentAmount());
}
