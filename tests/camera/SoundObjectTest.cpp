/*
 * Follows single sounds through the mixer, sample by sample where it matters: sequences and loops,
 * pitch, fades, stops, pauses and callbacks. Most tests write entries, add a listener, play, run
 * frames and compare the recorded mix with levels and lengths worked out beforehand. A Playing
 * handle turns false once its sound has ended, which is how the tests see an end. The last two
 * open real Speakers through SDL, whose driver is chosen by an environment variable that must be
 * set before they are opened or looked for again.
 */
#include "SoundTest.h"
#include "engine/scene/FrameLoop.h"

#include <SDL.h>

using namespace testing;

namespace {

using SoundObject = SoundTest;

constexpr const char* FadingOut = R"({ "Clip": "long", "FadeOut": 0.5 })";

TEST_F(SoundObject, SequencesJoinWithoutAMissingSample) {
    // The stretches are levels in sixteenths with their lengths in samples. With an overlap of 0.1
    // s, which is 4410 samples, a and b sound alone for 22050 - 4410 = 17640 each and together as
    // 1 + 2 = 3 in between. A pitch shift of 12 halves the length. A clip cut from 0.1 to 0.3 s
    // leaves 8820 samples behind its delay of 4410. IntroLoopOutro finished at 1.49 is still in
    // the second round of b, which ends at 1.5, so c follows there; at 1.7 a third round has
    // begun.
    const struct {
        const char* members;
        std::vector<std::string> subItems;
        double finishAt;
        std::vector<Stretch> heard;
    } cases[] = {
        {R"("Loop": "DoNotLoop")", {"a", "b"}, 0.1, {{1, Half}}},
        {R"("Loop": "LoopSequence", "LoopSequenceCount": 3)", {"a", "b"}, 3, {{1, Half}, {2, Half}, {1, Half}}},
        {R"("Loop": 3)", {"a", "b"}, 1.2, {{1, Half}, {2, Half}, {1, Half}, {2, Half}}},
        {R"("Loop": "PlaySequenceAndLoopLast")", {"a", "b", "c"}, 2.2, {{1, Half}, {2, Half}, {3, 3 * Half}}},
        {R"("Loop": "IntroLoopOutroSequence")", {"a", "b", "c"}, 1.7, {{1, Half}, {2, 3 * Half}, {3, Half}}},
        // Finished in the last frame of a round.
        {R"("Loop": "IntroLoopOutroSequence")", {"a", "b", "c"}, 1.49, {{1, Half}, {2, 2 * Half}, {3, Half}}},
        {R"("Loop": 2, "LoopSequenceCount": 2, "LoopSequenceOverlap": 0.1)",
         {"a", "b"},
         3,
         {{1, 17640}, {3, 4410}, {2, 17640}}},
        {R"("Loop": 2, "LoopSequenceCount": 2)",
         {R"({ "Clip": "a", "PitchShift": 12 })", "b"},
         3,
         {{1, Half / 2}, {2, Half}}},
        {R"("Loop": 2, "LoopSequenceCount": 2)",
         {R"({ "Clip": "a", "ClipStartTime": 0.1, "ClipStopTime": 0.3, "Delay": 0.1 })", "b"},
         3,
         {{0, 4410}, {1, 8820}, {2, Half}}},
        {R"("Loop": 2, "LoopSequenceCount": 3)", {"a", Naming("other"), "b"}, 3, {{1, Half}, {4, Half}, {2, Half}}},
    };
    Entry("other", {"d"});
    // The index in the array serves as the name of the entry, here and in the loop that plays
    // them.
    for (const auto& each : cases)
        Entry(ToText(&each - cases), each.subItems,
              Format(R"("SubItemPickMode": "StartLoopSequenceWithFirst", "MaxInstanceCount": 1, {0})", each.members));
    Listen();
    for (const auto& each : cases) {
        Sound::Playing playing = Sound::Play(ToText(&each - cases));
        // Frames that don't divide the clips.
        const int frames = RoundTo(each.finishAt / 0.023);
        // The frame length is adjusted so that the last frame ends exactly at finishAt: 0.1 s
        // becomes 4 frames of 0.025 s.
        Frames(frames, each.finishAt / frames);
        // Sequences with a count have ended by themselves before their 3 seconds are over, and
        // their handle is empty by then.
        if (playing) playing->FinishSequence();
        Frames(60, 0.037);
        EXPECT_EQ(TakeStretches(), each.heard) << "Case " << &each - cases;
        EXPECT_EQ(LiveCount(), 0u);
    }
}

// Two seconds of a half-second clip make four rounds without a seam. "first" starts on the sample
// where the loop is stopped, and "second" comes 4410 samples, or 0.1 s, after its end, although
// PlayAfter is called in the middle of a frame sequence.
TEST_F(SoundObject, ALoopGoesOnAndAnotherSoundFollowsOnTheSample) {
    Entry("loop", {"a"}, R"("Loop": "LoopSubitem")");
    Entry("first", {"b"});
    Entry("second", {"c"});
    Listen();
    Sound::Play("loop");
    RunFor(2);
    EXPECT_TRUE(Sound::Stop("loop"));
    Sound::Playing first = Sound::Play("first");
    Frames(7);
    first->PlayAfter("second", 0.1);
    RunFor(2);
    EXPECT_THAT(TakeStretches(), ElementsAre(Pair(1, 4 * Half), Pair(2, Half), Pair(0, 4410), Pair(3, Half)));
    EXPECT_FALSE(Sound::Stop("loop"));
}

TEST_F(SoundObject, AnOctaveUpCrossesZeroTwiceAsOften) {
    Entry("plain", {"tone"});
    Entry("high", {R"({ "Clip": "tone", "PitchShift": 12 })"});
    Listen();
    // At 441 Hz, 0.4 s hold 176.4 periods with two crossings each, about 353; an octave up doubles
    // that to 706.
    for (auto [sound, expected] : {std::pair{"plain", 353}, {"high", 706}}) {
        Sound::Play(sound);
        RunFor(0.4);
        Sound::StopAll();
        std::vector<float> mix = TakeMix();
        int crossings = 0;
        for (size_t i = 1; i < mix.size(); ++i) crossings += (mix[i - 1] < 0) != (mix[i] < 0);
        EXPECT_NEAR(crossings, expected, 1) << sound;
    }
}

TEST_F(SoundObject, HalfWayThroughAFadeTheLevelFollowsItsCurve) {
    const char* fading = R"({ "Clip": "long", "FadeIn": 2, "FadeOut": 2, "ClipStopTime": 5 })";
    Entry("plain", {fading});
    Entry("equal", {fading}, R"("Settings": { "EqualPowerCrossfade": true })");
    Listen();
    // Half a fade gives 0.5, which the usual volume curve turns into 0.5 to the 1.6th = 0.3299,
    // and equal power into the square root, 0.7071.
    for (auto [sound, share] : {std::pair{"plain", 0.3299}, {"equal", 0.7071}}) {
        Sound::Playing playing = Sound::Play(sound);
        RunFor(1);
        EXPECT_NEAR(Level(), 0.5 * share, 0.01) << sound;
        RunFor(1.5);
        EXPECT_NEAR(Level(), 0.5, 1e-4);
        // Four seconds in. The clip stops at 5 and fades for 2, so the fade-out began at 3 and is
        // half done.
        RunFor(1.5);
        EXPECT_NEAR(Level(), 0.5 * share, 0.02) << sound;
        RunFor(1.1);
        EXPECT_FALSE(playing);
    }
}

// At time 1 the first fade is at 0.5 and would end at 2. The request for 3 seconds would prolong
// it and is ignored; the one for 0.5 takes over from the level reached, giving 0.25 at 1.25 and
// silence at 1.5.
TEST(AudioFader, AFadeOutCanOnlyBeHurriedAndKeepsItsLevel) {
    AudioFader fader;
    bool finished;
    fader.FadeOut(2, 0);
    fader.time = 1;
    fader.FadeOut(3, 0);
    fader.FadeOut(0.5f, 0);
    for (auto [time, level] : {std::pair{1.0, 0.5f}, {1.25, 0.25f}, {1.5, 0.f}}) {
        fader.time = time;
        EXPECT_FLOAT_EQ(fader.Get(finished), level);
        EXPECT_EQ(finished, level == 0);
    }
}

TEST_F(SoundObject, StopsAndPausesEndItWhenTheyShould) {
    // The seconds count from the end of act, when up to 9 of the clip's 10 are left. Stop without
    // arguments uses the clip's own fade of 0.5, and Stop(1, 2) waits 2 and fades 1. Stopping
    // after an immediate pause ends at once, as nothing is heard that could fade. A one-second
    // pause fade uses up a second of the clip, so 8 remain after Unpause however long the pause
    // was.
    const struct {
        void (*act)(AudioObject&);
        double seconds;
    } cases[] = {
        {[](AudioObject& o) { o.Stop(); }, 0.5},
        {[](AudioObject& o) { o.Stop(0); }, 0},
        {[](AudioObject& o) { o.Stop(1, 2); }, 3},
        {[](AudioObject& o) { o.FadeOut(1, 1); }, 2},
        {[](AudioObject& o) { o.Pause(), o.Stop(3); }, 0},
        {[](AudioObject& o) { o.Pause(1), o.Stop(3); }, 1},
        {[](AudioObject& o) { o.Pause(1), RunFor(0.5), o.Unpause(); }, 0.5},
        {[](AudioObject& o) { o.Pause(1), RunFor(0.5), o.Unpause(0.5f); }, 8.5},
        {[](AudioObject& o) { o.Pause(1), RunFor(5), o.Unpause(); }, 8},
        {[](AudioObject& o) { o.stopAfterFadeOut = false, o.FadeOut(0), Frames(4); }, 8.95},
    };
    Entry("long", {FadingOut});
    Listen();
    for (const auto& each : cases) {
        Sound::Playing playing = Sound::Play("long");
        RunFor(1);
        each.act(*playing);
        // With stopAfterFadeOut off the sound goes on unheard to the end of its clip, so silence
        // has to be checked apart from the end.
        if (!playing->stopAfterFadeOut) EXPECT_NEAR(Level(), 0, 1e-3);
        const double from = Mixer::Now();
        RunUntil([&] { return !playing; }, 12);
        EXPECT_NEAR(Mixer::Now() - from, each.seconds, 0.07) << "Case " << &each - cases;
    }
}

// The start is 3 s away and the pause lasts 10, hence 13 s of silence. Half of the clip is heard
// before the frame loop pauses for a second, and the rest follows from the same sample.
TEST_F(SoundObject, APendingStartWaitsOutAPauseAndTheBackground) {
    Entry("short", {"a"});
    Listen();
    Sound::Playing playing = Sound::PlayScheduled("short", Mixer::Now() + 3, {});
    EXPECT_TRUE(playing->IsPlaying());
    Sound::PauseCategory("SFX");
    RunFor(10);
    EXPECT_THAT(Sound::GetPlayingSoundObjects("short"), IsEmpty());
    Sound::UnpauseAll();
    RunFor(3.25);
    FrameLoop::Pause(true);
    RunFor(1);
    FrameLoop::Pause(false);
    RunFor(1);
    EXPECT_THAT(TakeStretches(), ElementsAre(Pair(0, 13 * Rate), Pair(1, Half / 2), Pair(0, Rate), Pair(1, Half / 2)));
}

void PlayOn(AudioObject& ended) {
    // Cleared first, or the end of "second" would call this again and the object would never
    // finish.
    ended.completelyPlayedDelegate.Clear();
    ended.PlayNow("second");
}

TEST_F(SoundObject, OnlyAnEndOfItsOwnCallsBackAndTheCallMayKeepIt) {
    Entry("first", {"a"});
    Entry("second", {"b"});
    Listen();
    Sound::Playing kept = Sound::Play("first"), stopped = Sound::Play("first");
    for (AudioObject* object : {kept, stopped}) object->completelyPlayedDelegate.Add<&PlayOn>();
    // Stopped by a call and not by its own end, so its delegate must not run and its handle goes
    // empty.
    stopped->Stop();
    RunFor(0.7);
    ASSERT_TRUE(kept && !stopped);
    // The same object now plays the other clip: "first" ended at 0.5 s, and b lasts until 1 s.
    EXPECT_EQ(kept->GetObject().Name(), "SoundObject:b");
    RunFor(0.5);
    EXPECT_FALSE(kept);
}

TEST_F(SoundObject, ACrowdOfVoicesKeepsItsShapeAndCostsNoAllocation) {
    Entry("tone", {"tone"}, R"("Loop": "LoopSubitem", "SpatialBlend": 0.5)");
    Listen();
    for (int i = 0; i < 20; ++i) Sound::Play("tone");
    RunFor(0.3);
    // Clearing keeps the vector's capacity, so recording the counted frames needs no allocation of
    // its own.
    recording.stereo.clear();
    EXPECT_EQ(AllocationsIn([] { Frames(10); }), 0u);
    std::vector<float> mix = TakeMix();
    // Twenty voices in step add up far beyond full scale, yet the peak is held at 0.95 and the
    // sine keeps its shape: 0.95 * 0.707 = 0.672.
    EXPECT_NEAR(std::ranges::max(mix), 0.95, 1e-3);
    // A sine has a root mean square of 0.707 of its peak; a clipped one nearly 1.
    EXPECT_NEAR(std::sqrt(std::inner_product(mix.begin(), mix.end(), mix.begin(), 0.0) / double(mix.size())), 0.672,
                0.01);
}

TEST_F(SoundObject, ASoundCardKeepsTheClockAndWithoutOneTheFramesDo) {
    Entry("brief", {R"({ "Clip": "a", "ClipStopTime": 0.1 })"});
    Listen();
    for (bool hasCard : {true, false}) {
        // SDL's dummy driver opens without hardware, while "none" names no driver, so that opening
        // fails.
        setenv("SDL_AUDIODRIVER", hasCard ? "dummy" : "none", true);
        Mixer::Speakers speakers;
        ASSERT_EQ(speakers.IsOpen(), hasCard);
        Sound::Playing playing = Sound::Play("brief");
        // Unloading the clip under a playing sound must not keep it from ending.
        Sound::GetAudioItem("brief")->UnloadAudioClip();
        // Sleeps in real time because an open card drives the clock; the count caps the wait at
        // about 10 s.
        for (int i = 0; i < 2000 && playing; ++i, Frames()) std::this_thread::sleep_for(std::chrono::milliseconds(5));
        EXPECT_FALSE(playing);
        EXPECT_EQ(TakeMix().empty(), hasCard);
    }
}

TEST_F(SoundObject, ALostSoundCardIsLookedForMoreAndMoreSeldomAndFound) {
    // Static, as the lambda is a template argument and therefore can't capture.
    static int tries = 0;
    Log::OnLine.Add<[](const LogLine& line) { tries += line.message.starts_with("Playing without sound"); }>();
    setenv("SDL_AUDIODRIVER", "dummy", true);
    Mixer::Speakers speakers;
    auto wait = [&](int seconds) {
        for (; seconds > 0; --seconds, Frames(1, 1)) speakers.Follow();
    };
    // Takes the audio system from under the open speakers, as if the card had been unplugged.
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    setenv("SDL_AUDIODRIVER", "none", true);
    wait(100);
    // Follow is called a hundred times, one second apart, but may look for a card just five times.
    EXPECT_EQ(tries, 5);
    setenv("SDL_AUDIODRIVER", "dummy", true);
    wait(100);
    EXPECT_TRUE(speakers.IsOpen());
}

}
