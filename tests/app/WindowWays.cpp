/*
 * Holds a fixed table that leads from the class name of a window to the touches that open it. Each
 * script is a text of one command per line, such as look, tap, drag, wait, give, skip or back, and
 * the order matters: the camera is turned to a building before it is tapped, and waits stand where
 * something has to open or finish first. Targets are widgets written as a path with a slash,
 * things of the village by name, or places of the map after an @. The code here runs nothing; it
 * hands the table out.
 */
#include "app/WindowWays.h"

namespace WindowWays {

// The first tap on a building may only collect what it has finished.
const std::vector<Way>& All() {
    // A window may fill several rows, which stand next to each other, so a lookup must not stop at
    // the first match if that one leads nowhere. The reverse holds too: tapping the grapevine is
    // listed for both UIPlantsInterface and UIProgressInterface, so the same touches may end in
    // either window. The longer scripts are raw strings and carry the indentation of this source
    // into their lines, so their reader has to skip leading blanks. The views point at literals,
    // which live as long as the program; text built at run time would need an owner.
    static const std::vector<Way> all = {
        {"ShopWindow", "tap MainDisplay/shop"},
        {"UIStorage", "tap MainDisplay/storage"},
        {"UIBank", "tap MainDisplay/coins/more"},
        {"UISubscribe", "tap MainDisplay/club"},
        {"UISuperFriendly", "tap MainDisplay/gifts"},
        {"UIRoomList", "tap MainDisplay/rooms"},
        {"UIInterior", "tap MainDisplay/rooms\nwait 1\ntap RoomList/show"},
        {"UIFriendsInterface", "tap MainDisplay/friends"},
        {"UILikeInterface", "tap MainDisplay/friends\nwait 2\ntap Friends/Friend\nwait 5"},
        {"UISettingsInterface", "tap MainDisplay/settings"},
        {"UISystemInfo", "tap MainDisplay/settings\ntap Settings/device"},
        {"UILanguageSelect", "tap MainDisplay/settings\ntap Settings/current"},
        {"UIProfilesMenu", "tap MainDisplay/settings\ntap Settings/profiles"},
        {"QuitWindow", "back"},
        {"UIRoadEdit", "look @-3.5,-14\ntap MainDisplay/shop\nwait 1\ndrag Shop/footpath @-3.5,-14\nwait 1"},
        {"UIRoadEdit", "look @2.5,-15\ntap MainDisplay/shop\nwait 1\ndrag Shop/footpath @2.5,-15\nwait 1"},
        {"UIConfirmAction", "look @-9.5,-17.5\ntap @-9.5,-17.5\nwait 1\ntap Roads/offer/Button"},
        {"UIConfirmAction", "look @-18.5,-17.5\ntap @-18.5,-17.5\nwait 1\ntap Roads/offer/Button"},

        {"UIProduceInterface", "look field\ntap field\nwait 1\ntap field"},
        {"UIFactory", "look bakery\ntap bakery\nwait 1\ntap bakery"},
        {"UIFactory", "look dairy\ntap dairy\nwait 1\ntap dairy"},
        {"UIFeedAnimalInterface", "look cow_pasture\ntap cow_pasture\nwait 1\ntap cow_pasture"},
        {"UIPlantsInterface", "look grapevine\ntap grapevine"},
        {"UIPlantsInterface", "look pear_tree\ntap pear_tree"},
        {"UIProgressInterface", "look grapevine\ntap grapevine"},
        {"UIProgressInterface", "look pear_tree\ntap pear_tree"},
        {"UIGarbageInterface", "look fallen_log\ntap fallen_log"},
        {"UIGarbageInterface", "look boulder\ntap boulder"},
        {"UIGarbageInterface", "look stump\ntap stump"},
        {"UITamagochi", "look puppy\ntap puppy"},
        {"UIAchievementInterface", "look manor\ntap manor"},
        {"UIBoardInterface", "look order_board\ntap order_board\nwait 1\ntap order_board"},
        {"UIOrdersInterface", "look post_desk\ntap post_desk\nwait 1\ntap post_desk"},
        {"UINewFestivalInterface", "look market\ntap market\nwait 1\ntap market"},
        {"UIMine", "look mine\ntap mine"},
        {"UIRoulette", "look fortune_wheel\ntap fortune_wheel"},
        {"ItemDropInterface", R"(give chip 1
            look fortune_wheel
            tap fortune_wheel
            wait 1
            tap Roulette/roll
            wait 15
            back
            wait 5)"},
        {"ItemDropInterface", "look fortune_wheel\ntap fortune_wheel\nwait 1\nback\nwait 5"},
        {"UIDailyBonus", "look daily_chest\ntap daily_chest"},
        {"UITouristTransport", "look tourist_station\ntap tourist_station\nwait 40\ntap tourist_station"},
        {"UITouristTransport", "look tourist_stalls\ntap tourist_stalls\nwait 1\ntap TouristCentre/train\nwait 1"},
        {"UITouristTarget", "look carousel\ntap carousel"},
        {"UITouristCenter", "look tourist_stalls\ntap tourist_stalls"},
        {"UITourist", "look tourist_stalls\ntap tourist_stalls\nwait 1\ntap TouristCentre/Guest\nwait 1"},
        {"UIMobsInterface", "look snowman\ntap snowman"},
        {"UIMobsInterface", "wait 60\nlook customer_cook\ntap customer_cook"},
        {"UIMobsInterface", "wait 60\nlook customer_teacher\ntap customer_teacher"},
        {"UIFeedGrot", "look snow_creature\ntap snow_creature"},
        {"UIChristmasTree", "look seasonal_tree\ntap seasonal_tree"},
        // What stands before the tree hides its foot.
        {"UIChristmasTree", "look seasonal_tree\ntap @22.5,12.5"},
        {"UILootbox", R"(give pine_cone 1
            look seasonal_tree
            tap @22.5,12.5
            wait 1
            drag SeasonalTree/pine_cone @22.5,12.5
            wait 1
            back
            skip 20000
            wait 2
            tap @22.5,12.5
            wait 1
            tap @22.5,12.5)"},
        {"UILootbox", R"(give pine_cone 1
            look seasonal_tree
            tap seasonal_tree
            wait 1
            drag SeasonalTree/pine_cone seasonal_tree
            wait 1
            back
            skip 20000
            wait 2
            tap seasonal_tree
            wait 1
            tap seasonal_tree)"},
    };
    // The table is built on the first call and stays until the program ends, so callers may keep
    // the reference and pointers to its rows.
    return all;
}

}
