/*
 * Drives a dialog window as a player would: it requests one, finds its parts by path, presses them
 * and compares the recorded calls with what was expected. Requests go through GUIController,
 * straight to UIDialog or through Messages, and end up in the same window. Actions are mostly
 * named notes, so a single comparison covers which ones ran, in what order and how often.
 * TakeCalls empties that record, so each check covers only what happened since the one before.
 * Each test has to start the player first, because nothing is started for it.
 */
#include "DialogTest.h"

#include "core/Messages.h"
#include "core/language/Language.h"
#include "core/time/Clocks.h"
#include "economy/pricing/GamePricing.h"
#include "engine/anim/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/InputField.h"
#include "state/entities/EntityDatabase.h"
#include "support/TestVideos.h"
#include "ui/bars/UIValueSlider.h"
#include "ui/windows/GUIManager.h"

using Hub = GUIController;
using TestInterface::Settle;

TEST_F(DialogTest, AButtonRunsOnlyItsOwnActionAndAnyOtherCloseTheRest) {
    Start();
    // Red and tick are added with the flag that makes a button's action run when the dialog is
    // closed some other way, while blue lacks it. So the cross gives cancel, then red, then tick,
    // in the order of the request, and blue is missing.
    const std::pair<std::function<void()>, Calls> cases[] = {
        {[] { TapWidget("buttons/RedButton"); }, {"red"}},
        {[] { TapWidget("buttons/BlueButton"); }, {"blue"}},
        {[] { TapWidget("Dialog/close"); }, {"cancel", "red", "tick"}},
        {TestInterface::PressBack, {"cancel", "red", "tick"}},
        {TestInterface::TapBackground, {"cancel", "red", "tick"}},
    };
    for (const auto& [close, expected] : cases) {
        Show({Hub::AddButtonRed("No", Note("red"), {}, true), Hub::AddButtonBlue("Later", Note("blue")),
              Hub::AddButtonConfirm(Note("tick"), true)},
             Note("cancel"));
        close();
        // No frame passes between the two closes, so the second one meets a window that is already
        // on its way out. It must add no call, neither a repeated one nor a cancel.
        close();  // while it leaves
        Settle();
        EXPECT_EQ(TakeCalls(), expected);
        EXPECT_FALSE(IsOpen());
    }
}

TEST_F(DialogTest, OnlyAnAnswerThatDoesSomethingWaitsUntilItIsSeen) {
    Start();
    // The third round repeats the first after a dialog that did wait, to show that the waiting is
    // not carried over to a request without an action.
    for (bool isAsked : {false, true, false}) {
        // Goes past the Show helper, which would settle the interface and let the moment pass in
        // which the button still counts as unseen.
        Hub::ShowDialog("Repair it?", {Hub::AddButtonRed("Cancel", isAsked ? Note("asked") : Callback<>())});
        Frames(10);
        EXPECT_EQ(EventSystem::IsUnseen(CenterOf("buttons/RedButton")), isAsked);
        TestInterface::PressBack();
        Settle();
    }
}

TEST_F(DialogTest, ASecondRequestTakesThePlaceOfTheFirst) {
    Start();
    // Both the cancel and the flagged red button of this request would be heard if replacing it
    // counted as closing it. The final list holds just "second", so a replaced request ends
    // silently.
    Show({Hub::AddTextLabel("first"), Hub::AddButtonRed("No", Note("first's button"), {}, true)}, Note("first"));
    Show({Hub::AddTextLabel("second")}, Note("second"));
    EXPECT_EQ(TextOf("elements/Label"), "second");
    Press("Dialog/close");
    EXPECT_EQ(TakeCalls(), Calls{"second"});
}

TEST_F(DialogTest, AnAnswerMayAskForTheNextDialog) {
    Start();
    // The same callback serves as the cancel action and as the button's action, so both ways of
    // closing ask for a new dialog while the old one is still being closed. The new one must
    // survive that, and its own cancel must then run once.
    Callback<> next([this] { Hub::ShowDialog("Next", {}, Note("next")); });
    for (auto way : {"Dialog/close", "buttons/Button"}) {
        Show({Hub::AddButtonDefault("Yes", next)}, next);
        Press(way);
        EXPECT_EQ(TextOf("Dialog/title"), "Next");
        Press("Dialog/close");
        EXPECT_EQ(TakeCalls(), Calls{"next"});
    }
}

TEST_F(DialogTest, PartsAreReusedByExactClassAndStandInTheOrderOfTheRequest) {
    Start();
    Show({Hub::AddTextLabel("a"), Hub::AddProgressbar(1, 2), Hub::AddButtonRed("r")});
    // Remembered to prove below that the second request takes over this very object instead of
    // making another.
    SceneObject* label = &WidgetAt("elements/Label");

    // Eight entries, of which two are buttons, while the null and the social check boxes take no
    // place, so four elements remain.
    Show({Hub::AddStorageProgressbar(50, 75), Hub::AddTextLabel("b"), nullptr, Hub::AddProgressbar(50, 100000),
          Hub::AddSocialCheckBoxes("", true, true), Hub::AddTextLabel("c"), Hub::AddButtonDefault("d"),
          Hub::AddButtonRed("r", {}, Stack("gems", 7))});
    EXPECT_EQ(PartsIn("elements"), (Calls{"StorageProgress", "Label", "Progress", "Label"}));
    EXPECT_EQ(PartsIn("buttons"), (Calls{"Button", "RedButton"}));
    // Counts hidden children too. The label and the progress bar of the first request are
    // therefore among these four, and the storage bar did not take over the plain one although
    // both are progress bars.
    EXPECT_EQ(WidgetAt("elements").Children().size(), 4u);
    // The old label stood first and is now second, so a reused part is also moved to its place in
    // the new request.
    EXPECT_EQ(WidgetAt("elements").Children()[1], label);
    // The second number is shown as what it adds to the first: 75 - 50 = 25.
    EXPECT_EQ(TextOf("StorageProgress/label"), "50+25");
    EXPECT_EQ(TextOf("Progress/label"), "50/100000");
    EXPECT_EQ(TextOf("RedButton/count"), "7");
    EXPECT_FALSE(FindWidget("Button/item"));
    // An open dialog that nobody touches must not allocate from frame to frame.
    EXPECT_EQ(AllocationsIn([] { Frames(10); }), 0u);
}

TEST_F(DialogTest, OnlyTheHubLeavesOutTheDefaultBackground) {
    Start();
    Show({});
    EXPECT_EQ(PartsIn("Dialog/background"), Calls{"Background"});
    Show({Hub::AddBackgroundAlt()});
    EXPECT_EQ(PartsIn("Dialog/background"), Calls{"BackgroundAlt"});
    // Asked directly, the window adds its default background even though the request brings
    // another, so both are shown. The hub drops the default in that case, as the check above
    // shows.
    UIDialog::Show("Title", {UIDialog::AddBackgroundAlt()});
    EXPECT_EQ(PartsIn("Dialog/background"), (Calls{"BackgroundAlt", "Background"}));
}

TEST_F(DialogTest, ARecordWithoutATemplateIsLoggedAndTheRestIsShown) {
    // Replaces the window's list of templates by one that knows just the text label. The request
    // names its own background, so the hub adds no default one, which would lack a template as
    // well and spoil the count of one error.
    Start(R"("set": { "UIDialog.links": [ { "DataType": "DialogElements::TextLabel", "part": "dialog/Label" } ] })");
    Show({Hub::AddBackgroundAlt(), Hub::AddTextLabel("still here")});
    EXPECT_TRUE(TookOneError("BackgroundAlt"));
    EXPECT_EQ(TextOf("elements/Label"), "still here");
}

TEST_F(DialogTest, WithoutTheWindowARequestIsLogged) {
    // Does not use the fixture's Start, since that would put the dialog window into the scene.
    StartPlayer(TestInterface::With(""));
    UIDialog::Show("Title", {});
    EXPECT_TRUE(TookOneError("UIDialog"));
}

TEST_F(DialogTest, AMessageReportsTheButtonOrMinusOne) {
    Start();
    // The answer is the button's position in the request, counted from 0, and the cross gives -1.
    // Comparing the whole list also proves that each message answers exactly once.
    for (auto [path, expected] :
         {std::pair{"buttons/RedButton", 0}, {"buttons/ConfirmButton", 1}, {"Dialog/close", -1}}) {
        std::vector<int> answers;
        Messages::ShowDialog("Gift", Callback<int>([&](int button) { answers.push_back(button); }), "For you",
                             ToLabeledIcons(ItemList{Stack("plank", 3)}), {{"No", DialogButton::Red}, ""});
        Settle();
        EXPECT_EQ(PartsIn("elements"), Calls{"Items"});
        EXPECT_EQ(TextOf("Items/message"), "For you");
        Press(path);
        EXPECT_EQ(answers, std::vector{expected});
    }
}

TEST_F(DialogTest, QueuedMessagesWaitForTheOpenOneAndForEachOther) {
    Start();
    Show({Hub::AddTextLabel("first")});
    // Both are queued while the first dialog is open, and a second of running must not bring
    // either of them up.
    for (std::string message : {"second", "third"})
        Messages::ShowDialogQueued("Title", Callback<int>([=, this](int) { Note(message)(); }), message);
    RunFor(1);
    EXPECT_EQ(TextOf("elements/Label"), "first");
    Press("Dialog/close");
    for (int i = 0; i < 2; ++i) {
        RunFor(1);
        // Read before the close, so that the call can be matched with the message that was on
        // screen, and a message that answers for another would be noticed.
        const std::string shown = TextOf("elements/Label");
        Press("Dialog/close");
        EXPECT_EQ(TakeCalls(), Calls{shown});
    }
    // With both messages answered the queue is empty, and no window may open within another
    // second.
    EXPECT_FALSE(RunUntil(IsOpen, 1));
}

TEST_F(DialogTest, AnInputBeginsEmptyAndReportsToItsOwnRequest) {
    Start();
    Calls typed;
    for (std::string request : {"a", "b"}) {
        // The request's letter is captured by value, so the record tells whose callback was run
        // even when the same field serves both requests.
        Show({Hub::AddTextInput("Name", Callback<const std::string&>([&typed, request](const std::string& text) {
                                    typed.push_back(request + text);
                                }))});
        EXPECT_EQ(TextOf("Input/placeholder"), "Name");
        WidgetAt<InputField>("Input").SetText("!");
    }
    // One entry for each request means that the second text did not reach the first callback, and
    // that emptying the field in between was not reported as typing.
    EXPECT_EQ(typed, (Calls{"a!", "b!"}));
}

TEST_F(DialogTest, ATimerCountsDownAndIsReachedOnce) {
    Start();
    const int64_t end = Clocks::Time() + 7200;
    Show({Hub::AddTimerProgressbar(end, 7200, Note("reached"), Note("sped up"))}, Note("cancel"));
    Skip(3600);
    // Taken from the clock and not assumed to be 3600, because settling the dialog may have used
    // up some time as well.
    const int left = int(end - Clocks::Time());
    EXPECT_EQ(TextOf("Timer/bar/label"), Language::SecToTime(left));
    EXPECT_EQ(TextOf("speedUp/amount"), ToText(GamePricing::SpeedUpPrice(left)));
    // The bar shows the time gone by, not the time left: with 3600 of 7200 seconds left it stands
    // at 3600.
    EXPECT_EQ(WidgetAt<UIValueSlider>("Timer").RealValue(), 7200 - left);

    Skip(3600);
    RunFor(2);
    EXPECT_EQ(TakeCalls(), Calls{"reached"});
    // Once the time is up this button merely closes the dialog: cancel is heard, but "sped up" is
    // not.
    Press("speedUp");
    EXPECT_EQ(TakeCalls(), Calls{"cancel"});
    EXPECT_FALSE(IsOpen());
}

TEST_F(DialogTest, ATimerEndsWithItsDialog) {
    Start();
    // An end this far away leaves more seconds than an int can hold, and speeding up must still
    // work.
    Show({Hub::AddTimerProgressbar(INT64_MAX, 60, Note("reached"), Note("sped up"))}, Note("cancel"));
    Press("speedUp");
    EXPECT_EQ(TakeCalls(), (Calls{"sped up", "cancel"}));

    Show({Hub::AddTimerProgressbar(Clocks::Time() + 60, 60, Note("reached"))});
    EXPECT_FALSE(FindWidget("speedUp"));
    Press("Dialog/close");
    // Goes past the 60 seconds of the closed dialog, whose timer must no longer report.
    Skip(100);
    EXPECT_EQ(TakeCalls(), Calls{});
}

TEST_F(DialogTest, ADialogThatATimerAsksForIsLeftWhole) {
    Start();
    Callback<> next([] { Hub::ShowDialog("Next", {Hub::AddTextLabel("next")}); });
    // This timer ended a second ago, so its action asks for the next dialog while this one is
    // still being put together. The red button that follows in the old request must not end up in
    // the new dialog.
    Show({Hub::AddTimerProgressbar(Clocks::Time() - 1, 60, next), Hub::AddButtonRed("stale")});
    EXPECT_EQ(PartsIn("elements"), Calls{"Label"});
    EXPECT_EQ(PartsIn("buttons"), Calls{});

    // Here the next dialog is asked for by the speed-up button, which also closes its own dialog.
    // That closing must not take the new one along.
    Show({Hub::AddTimerProgressbar(Clocks::Time() + 60, 60, {}, next)});
    Press("speedUp");
    EXPECT_EQ(TextOf("elements/Label"), "next");
}

TEST_F(DialogTest, OnlyAWatchedVideoIsRewardedAndEitherEndCancels) {
    Start();
    TestVideos videos(1);
    videos.Load();
    // The abandoned video comes first, so the plank count must still be 0 there and becomes 1
    // after the watched one.
    for (bool watched : {false, true}) {
        Show({Hub::AddVideoButton("item", Note("watched"), Stack("plank", 1))}, Note("cancel"));
        Press("Video/watch");
        EXPECT_EQ(videos.PlayingTag(), "item");
        videos.End(watched);
        EXPECT_EQ(TakeCalls(), (watched ? Calls{"watched", "cancel"} : Calls{"cancel"}));
        EXPECT_EQ(Count("plank"), watched);
        EXPECT_EQ(bool(FindWidget("FloatingMessage/label")), !watched);
    }
}

TEST_F(DialogTest, AVideoIsOfferedOnlyWhileThereIsOneAndNeverForCoins) {
    Start();
    TestVideos videos(1);
    auto offers = [](std::string_view item) {
        Show({Hub::AddVideoButton("item", {}, Stack(item, 1))});
        return FindWidget("Video/watch") != nullptr;
    };
    EXPECT_FALSE(offers("plank"));
    videos.Load();
    EXPECT_FALSE(offers("coins"));
    ASSERT_TRUE(offers("plank"));

    Press("Video/watch");
    // Replaces the dialog while its video is still playing. When the video ends, the reward is
    // still paid, but the new dialog stays open.
    ASSERT_TRUE(offers("plank"));
    videos.End(true);
    EXPECT_EQ(Count("plank"), 1);
    ASSERT_TRUE(IsOpen()) << "the late end belongs to the dialog before";

    // The offer was made while there was a video, which is gone by the time of the press. Nothing
    // plays and the button disappears.
    Press("Video/watch");
    EXPECT_EQ(videos.PlayingTag(), "");
    EXPECT_FALSE(FindWidget("Video/watch"));
}

TEST_F(DialogTest, AMapCharacterSpeaksAndIsTheSameCopyNextTime) {
    Data("templates/services/Characters.json",
         R"({ "characterPrefabs": { "Prefabs": [ { "Entity": "cow", "Prefab": "characters/Person" } ] } })");
    Start();
    // Collects the identity of the portrait at both openings. A single entry at the end means the
    // copy was kept and used again.
    std::set<uint64_t> copies;
    for (int opening = 0; opening < 2; ++opening) {
        Show({Hub::AddMob(EntityDatabase::Instance()["cow"]->id, "Talk", "Hello")});
        EXPECT_TRUE(WidgetAt<Animator>("portrait/Person").CurrentState().IsName("Talk"));
        copies.insert(WidgetAt("portrait/Person").Id());
        Press("Dialog/close");
    }
    EXPECT_EQ(copies.size(), 1u);
}

TEST_F(DialogTest, AKnownCharacterSpeaksAndAnyOtherIsTheDefaultOne) {
    Data("templates/Cow.json",
         R"({ "frame": {}, "animator": { "controller": { "states": { "Idle": null, "Talk": null } } } })");
    Data("templates/services/Characters.json",
         R"({ "characterPrefabs": { "Prefabs": [ { "Entity": "cow", "Prefab": "Cow" } ] } })");
    Start();
    Show({Hub::AddMob(EntityDatabase::Instance()["cow"]->id, "Talk", "Moo")});
    EXPECT_EQ(TextOf("Speaker/speech"), "Moo");
    EXPECT_TRUE(WidgetAt<Animator>("portrait/Cow").CurrentState().IsName("Talk"));

    Show({Hub::AddMob("")});
    // PartsIn skips hidden children, so the cow's portrait may still be there but is no longer
    // shown.
    EXPECT_EQ(PartsIn("portrait"), Calls{"Rosa"});
    EXPECT_FALSE(FindWidget("Speaker/bubble"));
}
