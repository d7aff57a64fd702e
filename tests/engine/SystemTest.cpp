/*
 * Checks what the engine takes from the system around it: stored preferences, fingers, crash
 * reports, memory, links, the log and number conversion. The tests work on real files, signals and
 * process limits, so those that change something for the whole process put it back themselves.
 * Input is queued and then seen frame by frame, as Frames() moves on.
 */
#include "engine/system/Input.h"
#include "engine/system/Preferences.h"
#include "engine/system/Random.h"
#include "engine/system/TouchScript.h"
#include "engine/system/WarmMemory.h"
#include "support/GameTest.h"

#include <csignal>
#include <sys/resource.h>

using SystemTest = GameTest;

TEST_F(SystemTest, PreferencesOutlastTheProgramWhateverTheirKeys) {
    // The length is given because the text contains a zero byte, at which the literal would
    // otherwise end. The newline matters too, as the stored file separates type and text by one.
    const std::string bytes("a\0\nb", 4);
    Preferences::SetText("../out side", bytes);
    Preferences::SetInt("fps", -30);
    Preferences::SetInt("gone", 1);
    ASSERT_TRUE(Preferences::Save());
    // It was saved once before, so the second save has to take it off the disk as well, or Reload
    // would bring it back.
    Preferences::Delete("gone");
    ASSERT_TRUE(Preferences::Save());
    Preferences::Reload();

    EXPECT_EQ(Preferences::GetText("../out side"), bytes);
    EXPECT_FALSE(std::filesystem::exists(Disk::SaveFolder() / "out side"));
    EXPECT_EQ(Preferences::GetInt("fps"), -30);
    // A value of another type counts as absent and gives the default.
    EXPECT_EQ(Preferences::GetText("fps", "no text"), "no text");
    EXPECT_FALSE(Preferences::Has("gone"));

    Preferences::Reload();
    Preferences::DeleteAll();
    EXPECT_FALSE(Preferences::Has("../out side"));
}

TEST_F(SystemTest, AFullDiskLosesNoPreferenceAndSavingGoesOnLater) {
    Preferences::SetText("profile", "old");
    ASSERT_TRUE(Preferences::Save());
    const std::string large(100'000, 'x');
    Preferences::SetText("profile", large);

    rlimit usual;
    getrlimit(RLIMIT_FSIZE, &usual);
    // A limit of 50'000 bytes per file plays the full disk for a text of 100'000. The signal has
    // to be ignored, because by default it ends the process, whereas now the write just fails.
    rlimit full{50'000, usual.rlim_max};
    std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    bool saved = Preferences::Save();
    // Put back before the checks, since the limit holds for every file this process writes.
    setrlimit(RLIMIT_FSIZE, &usual);

    EXPECT_FALSE(saved);
    EXPECT_TRUE(TookOneError("Can't write"));
    // The failed save hasn't touched the old file. The next one succeeds without a new SetText, so
    // the value must have stayed marked as unsaved.
    EXPECT_EQ(Disk::Read(Disk::SaveFolder() / "preferences/profile"), "text\nold");
    EXPECT_TRUE(Preferences::Save());
    Preferences::Reload();
    EXPECT_EQ(Preferences::GetText("profile"), large);
}

TEST_F(SystemTest, ATapWithinOneFrameIsSeenAsAPressAndThenARelease) {
    Input::Press({10, 20});
    // Both come before a frame has passed, so the release is held back for one: otherwise code
    // that looks once per frame would miss the tap.
    Input::Release();
    Frames();
    EXPECT_TRUE(Input::PointerWentDown() && Input::PointerHeld());
    Frames();
    EXPECT_TRUE(Input::PointerWentUp() && !Input::PointerHeld());
    EXPECT_EQ(Input::PointerPosition(), Vector2(10, 20));
    Frames();
    EXPECT_TRUE(Input::Touches().empty());
}

TEST_F(SystemTest, TheNextFingerIsThePointerWhateverBecameOfTheLast) {
    const std::pair<const char*, std::function<void()>> ends[] = {{"it lifts in the same frame, before",
                                                                   [] {
                                                                       Input::Release(1), Input::Press({5, 5}, 2);
                                                                   }},
                                                                  {"or after",
                                                                   [] {
                                                                       Input::Press({5, 5}, 2), Input::Release(1);
                                                                   }},
                                                                  {"the window no longer hears of it",
                                                                   [] {
                                                                       Input::LoseFingers(), Input::Press({5, 5}, 2);
                                                                   }},
                                                                  {"it comes down again",
                                                                   [] {
                                                                       Input::Press({5, 5}, 1);
                                                                   }},
                                                                  {"it has rested for long", [] {
                                                                       RunFor(11), Input::Press({5, 5}, 2);
                                                                   }}};
    for (const auto& [what, end] : ends) {
        // Each case starts without fingers, then finger 1 becomes the pointer before it meets its
        // end.
        Input::LoseFingers();
        Input::Press({1, 1}, 1);
        Frames(2);
        end();
        bool wentDown = false;
        // A press is reported in one frame only, and that may not be the first, as a release can
        // come before it. So it is gathered over three.
        for (int frame = 0; frame < 3; ++frame) Frames(), wentDown |= Input::PointerWentDown();
        EXPECT_TRUE(wentDown && Input::PointerHeld()) << what;
        EXPECT_EQ(Input::PointerPosition(), Vector2(5, 5)) << what;
    }
}

TEST_F(SystemTest, AScriptPlaysTwoFingersAndTheFirstStaysThePointer) {
    TouchScript script("down 1 1 7 # first\ndown 5 5 8\nwait 0.1\nmove 9 9 8\nwait 0.1\nup 7\nwait 0.1");
    // Play has to come before the frame that is to see its input, and the last frame lets the end
    // of the script take effect.
    for (; !script.IsOver(); Frames()) script.Play();
    ASSERT_EQ(Input::Touches().size(), 1u);
    EXPECT_EQ(Input::Touches()[0].finger, 8);
    EXPECT_EQ(Input::Touches()[0].position, Vector2(9, 9));
    // Finger 8 is still down, but it came as the second and doesn't take over when finger 7 lifts.
    EXPECT_FALSE(Input::PointerHeld());
    // Empty lines count, so the message names the line as an editor would show it.
    EXPECT_THAT([] { TouchScript("\n\ntap 1"); },
                testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr("line 3")));
}

#if !__has_feature(address_sanitizer)
TEST_F(SystemTest, ACrashTellsWhereItHappened) {
    for (int signal : {SIGSEGV, SIGABRT})
        EXPECT_EXIT(std::raise(signal), testing::KilledBySignal(signal), "It crashed here");
}
#endif

#if !__has_feature(address_sanitizer)  // which keeps memory in its own way
static long UsedMegabytes() {
    std::istringstream sizes(Disk::Read("/proc/self/statm").value_or(""));
    long all = 0, used = 0;
    sizes >> all >> used;
    // The second number in statm counts resident pages. The product is taken before the shift:
    // 25'600 pages of 4096 bytes are 100. An unreadable file gives 0.
    return used * getpagesize() >> 20;
}

static void KeepWarm(int pieces) {
    for (int times = 0; times < 2; ++times)  // the second begins when the first is over
        while (!WarmMemory::Keep(pieces)) std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

TEST_F(SystemTest, FreeMemoryBesideTheStockGoesBackToTheSystem) {
    KeepWarm(0);
    const long before = UsedMegabytes();
    std::vector<std::string> blocks, between;  // which keep the heap from shrinking by itself
    for (int i = 0; i < 80; ++i) {
        // Filling the blocks touches their pages; memory that is merely reserved wouldn't show in
        // the resident size.
        blocks.emplace_back(WarmMemory::PieceSize, 'x');
        between.emplace_back(100'000, 'x');
    }
    blocks.clear();
    // Clearing gave the blocks back to the heap only, so the process still holds them. KeepWarm(2)
    // has to return the rest, and the limit of 30 leaves room for the two pieces and the 8 million
    // bytes in between.
    EXPECT_GT(UsedMegabytes(), before + 80);
    KeepWarm(2);
    EXPECT_LT(UsedMegabytes(), before + 30);
}
#endif

TEST_F(SystemTest, OnlyLinksWithASchemeOutsideTheFileSystemAreOpened) {
    // One for each way round the rule: a scheme in capitals, a bare path, something a command
    // would read as an option, no scheme, and nothing.
    for (auto link : {"FILE:///etc/passwd", "/bin/sh", "--help:x", "example.org", ""}) {
        EXPECT_FALSE(device.OpenLink(link));
        EXPECT_TRUE(TookOneError("Refused"));
    }
    // The characters that mean something to a shell have to arrive as they are.
    EXPECT_TRUE(device.OpenLink("mailto:a@example.org?subject=$(x)"));
    EXPECT_THAT(device.openedLinks, testing::ElementsAre("mailto:a@example.org?subject=$(x)"));
    EXPECT_FALSE(Device().OpenLink("nobody-opens-this:x")) << "the real one says so";
}

static std::vector<std::string> lines;
static void NoteAndLogAgain(const LogLine& line) {
    lines.push_back(line.message);
    // Logs from inside the listener. If it heard its own line it would call itself without end.
    Log::Info("again");
}

TEST_F(SystemTest, ListenersHearOtherThreadsInTheFrameAndNeverThemselves) {
    Log::OnLine.Add<&NoteAndLogAgain>();
    std::thread([] { Log::Info("far"); }).join();
    Log::Info("near");
    Frames();
    // "far" was logged first, as its thread was joined before "near". It still comes second, since
    // lines from other threads wait for the frame and those of this thread are told at once.
    EXPECT_THAT(lines, testing::ElementsAre("near", "far"));
    Log::OnLine.Remove<&NoteAndLogAgain>();
}

TEST_F(SystemTest, WholeNumbersRoundToEvenAndNeverOverflow) {
    const std::pair<double, int> cases[] = {{2.5, 2}, {3.5, 4}, {-0.5, 0}, {1e30, INT_MAX}, {-INFINITY, INT_MIN},
                                            {NAN, 0}};
    for (auto [real, whole] : cases) EXPECT_EQ(RoundTo(real), whole) << real;
    // 2 to the 63rd is one more than the largest int64_t, so a plain cast would be undefined.
    EXPECT_EQ(RoundTo<int64_t>(0x1p63), INT64_MAX);

    std::set<int> drawn;
    // The upper end is left out, so 2 never comes. The chance that a hundred draws miss one of the
    // three numbers is negligible.
    for (int i = 0; i < 100; ++i) drawn.insert(Random::Range(-1, 2));
    EXPECT_THAT(drawn, testing::ElementsAre(-1, 0, 1));
    // An empty range gives its lower end.
    EXPECT_EQ(Random::Range(5, 5), 5);
}
