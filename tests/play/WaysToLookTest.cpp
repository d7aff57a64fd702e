/*
 * Drives whole games through the PlayTest helpers: a test launches a farm at some level, gives it
 * scripts of short text commands or calls the hint code directly, lets time run, and then reads
 * items, widgets and entities back. The scripts name things by kind, by number or by place on the
 * ground. The hint tests look at two outcomes, a card in the open shop or an object that the
 * floating pointer has as its target.
 */
#include "app/NamedThings.h"
#include "camera/GameCamera.h"
#include "core/language/Language.h"
#include "economy/production/ComponentJobQueueData.h"
#include "economy/shop/ExShop.h"
#include "entities/construction/EntityBuilder.h"
#include "entities/producers/EntityProducer.h"
#include "play/PlayTest.h"
#include "quests/steps/Tutorials.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemDatabase.h"
#include "state/items/PlayerItems.h"
#include "state/player/StartingLevel.h"
#include "support/TestInterface.h"
#include "ui/pointers/FloatingGUI.h"
#include "ui_widgets/hints/ExItems.h"
#include "ui_widgets/messages/SoaringText.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::ThrowsMessage;

using WaysToLook = PlayTest;

// Filled by the two handlers below and compared as a whole, so an event too many fails the first
// test as surely as a missing one.
static std::vector<std::string> happened;
static void NoteLevel(int level) { happened.push_back(Format("level {0}", level)); }
static void NoteLesson(Tutorial&, int) { happened.push_back("lesson"); }

TEST_F(WaysToLook, AFarmBegunAtALevelHasItsMeansOnceAndNothingWaits) {
    // Both handlers must be in place before Launch, since the level is reached while the farm
    // starts.
    StartingLevel::OnReached.Add<&NoteLevel>();
    Tutorials::OnBegin.Add<&NoteLesson>();
    Launch(9);
    EXPECT_EQ(Level(), 9);
    EXPECT_EQ(TextOf("experience/level"), "9");
    EXPECT_THAT(TestInterface::OpenWindows(), IsEmpty());
    EXPECT_GT(Count("tomato"), 0);
    EXPECT_EQ(Count("cake"), 0) << "It comes at level 12";
    for (const ItemStorage* storage : PlayerItems::Current()->Storages()) EXPECT_GT(storage->Room(), 20);

    // Coming back after a minute must neither change the coins nor report the level again.
    const double coins = Count("coins");
    LeaveFor(60);
    EXPECT_EQ(Level(), 9);
    EXPECT_EQ(Count("coins"), coins);
    EXPECT_THAT(happened, ElementsAre("level 9"));
}

TEST_F(WaysToLook, AScriptBuysAndSowsByName) {
    Launch(12);
    const double corn = Count("corn");
    Play(R"(look @8,-13
            tap MainDisplay/shop
            drag Shop/pizzeria @8,-13
            wait 1)");
    // Stops the test here on failure, as the next line dereferences the entity.
    ASSERT_TRUE(NamedThings::Entity("pizzeria"));
    EXPECT_LT(glm::distance(NamedThings::Entity("pizzeria")->Position(), Vector3(8, 0, -13)), 1.5f);

    Tidy();
    Play(R"(give corn 500
            look field:5
            tap field:5
            drag Produce/corn field:5
            wait 1)");
    // Scripts count from one and All from zero, so field:5 is element 4.
    EXPECT_TRUE(All("field")[4]->IsWorking());
    // Of the 500 given, sowing may take 3 at most.
    EXPECT_GE(Count("corn"), corn + 497);
    EXPECT_LE(PlayerItems::Current()->GetStorage("silo").CurrentAmount(),
              PlayerItems::Current()->GetStorage("silo").MaxCapacity());
}

TEST_F(WaysToLook, WhatFindsNothingEndsTheScriptWithItsLine) {
    Launch();
    for (std::string_view line :
         {"tap castle_in_the_air", "tap field:7", "drag bakery Shop/close", "tap @29,-29", "look @1",
          "give moonshine 1", "give wheat", "tap bakery 1", "jump", "turn 1", "wait nan", "wait inf"})
        EXPECT_THAT([&] { Play(Format("# first\n{0}", line)); }, ThrowsMessage<std::runtime_error>(HasSubstr("line 2")))
            << line;
}

TEST_F(WaysToLook, WhatIsMissingLeadsToTheShopElseToWhereItIsMade) {
    Launch(4);
    for (EntityProducer* field : All("field")) field->Jobs()->SetDrop({Item(ItemDatabase::Instance()["corn"], 2)});
    ExItems::ShowProducerDefault(ItemDatabase::Instance()["corn"]);
    RunFor(1);
    EXPECT_TRUE(FindWidget("Shop/field")) << "though some is ripe";
    Tidy();
    // With the bakery not for sale the shop is no answer, so the pointer has to go to the one that
    // stands.
    ASSERT_FALSE(ExShop::CanBuy(&Kind("bakery")).IsSuccess());
    ExItems::ShowProducerDefault(ItemDatabase::Instance()["bread"]);
    RunFor(1.5);
    EXPECT_EQ(FloatingGUI::GetTarget(GameCamera::Instance()), The("bakery").ViewGameObject());
}

TEST_F(WaysToLook, AnAnimalWithoutAHomeLeadsToItsHomeAndThenToItsSite) {
    Launch(8);
    ExItems::ShowProducerDefault(ItemDatabase::Instance()["wool"]);
    RunFor(1);
    EXPECT_TRUE(FindWidget("Shop/sheep_pen"));
    Tidy();

    // The same question as before now has another answer, because a building site for the pen
    // exists.
    EntityBuilder* site = EntityBuilder::CreateStatic(Kind("sheep_pen"), Vector3(8, 0, -13), true);
    ExItems::ShowProducerDefault(ItemDatabase::Instance()["wool"]);
    RunFor(1.5);
    EXPECT_EQ(FloatingGUI::GetTarget(GameCamera::Instance()), site->ViewGameObject());
}
