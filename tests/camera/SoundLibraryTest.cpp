/*
 * Plays entries of a sound table written by each test and checks which clips are picked, when a
 * play is refused, how loud the result is and what is left alive. Entry has to come before the
 * plays, and Listen too, since without a listener Play returns nothing. Picks are read from the
 * names of the clips, which are single letters, while loudness is read from the recorded mix after
 * some frames have been run. Faulty entries are expected to log one error however often they are
 * played.
 */
#include "SoundTest.h"
#include "engine/scene/Scenes.h"
#include "presentation/effects/AudioController.h"

using namespace testing;

namespace {

class SoundLibrary : public SoundTest {
protected:
    // The clips that so many plays start, as letters.
    static std::string Picks(std::string_view sound, int plays) {
        std::string picked;
        for (; plays > 0; --plays) {
            Sound::Play(sound);
            // One play may start several objects, so each adds its letter. They are destroyed at
            // once so that the next play finds none of them and no letter is counted twice.
            for (AudioObject* object : Sound::GetPlayingSoundObjects()) {
                picked += object->SubItem()->Clip->Name();
                object->DestroyAudioObject();
            }
        }
        return picked;
    }
    static bool Repeats(const std::string& picks) { return std::ranges::adjacent_find(picks) != picks.end(); }
};

TEST_F(SoundLibrary, EachModePicksInItsOwnWay) {
    // One entry for each mode, named after it, so a new mode gets its entry without a change here.
    for (const EnumName& mode : NamesOfEnum(Sound::AudioPickSubItemMode{}))
        Entry(mode.name, {"a", "b", "c", "d"}, Format(R"("SubItemPickMode": "{0}")", mode.name));
    Entry("lone", {"c"}, R"("SubItemPickMode": "Disabled")");
    Entry("empty", {});
    Listen();
    // Disabled with four clips is silent, whereas the same mode with a single clip, as in "lone",
    // still plays it.
    EXPECT_EQ(Picks("Disabled", 3) + Picks("empty", 1) + Picks("unknown", 1), "");
    EXPECT_EQ(Picks("lone", 2), "cc");
    EXPECT_EQ(Picks("Sequence", 6), "abcdab");
    EXPECT_EQ(Picks("StartLoopSequenceWithFirst", 3), "aaa");
    EXPECT_EQ(Picks("AllSimultaneously", 2), "abcdabcd");
    // The picks are looked for in the longer text, because the start is random. Beginning at d
    // they are "dabcdabc", which sits at index 3; twelve letters hold eight from any of the four
    // starts.
    EXPECT_THAT("abcdabcdabcd", HasSubstr(Picks("SequenceWithRandomStart", 8)));
    // With four equal chances, a hundred picks without a repeat have a probability of 0.75 to the
    // 99th, so a chance failure is practically ruled out.
    EXPECT_TRUE(Repeats(Picks("Random", 100)));
    // Two at once give 400 letters for 200 plays, and neighbours must differ within a pair as well
    // as from one play to the next.
    for (auto [mode, count] : {std::pair{"RandomNotSameTwice", 200}, {"TwoSimultaneously", 400}}) {
        std::string picks = Picks(mode, 200);
        EXPECT_THAT(picks, AllOf(SizeIs(count), Contains('a'), Contains('b'), Contains('c'), Contains('d'))) << mode;
        EXPECT_FALSE(Repeats(picks)) << mode;
    }
    std::string picks = Picks("RandomNotSameTwiceOddsEvens", 200);
    // Neighbours must be an odd distance apart, like a and d, unless the later one is d: b
    // followed by d is accepted though they are 2 apart. The remainder is compared with zero
    // because it is -1 for an odd step back.
    for (size_t i = 1; i < picks.size(); ++i)
        EXPECT_TRUE((picks[i] - picks[i - 1]) % 2 != 0 || picks[i] == 'd') << picks.substr(i - 1, 2);
}

TEST_F(SoundLibrary, RandomPicksGoByWeight) {
    Entry("weighted", {"a", "{}", "b", R"({ "Clip": "c", "Probability": 2 })"}, R"("SubItemPickMode": "Random")");
    Entry("gapped", {"a", "{}", "b", "c"});
    Entry("exclusive", {"a", R"({ "Clip": "b", "DisableOtherSubitems": true })", "c"});
    Listen();
    // The weights are 1, 1 and 2, so c has 2 of 4 and about 500 of 1000 picks. The standard
    // deviation is near 16, which makes 60 almost four of them.
    EXPECT_NEAR(std::ranges::count(Picks("weighted", 1000), 'c'), 500, 60);
    std::vector<float> sums;
    for (const auto& subItem : Sound::GetAudioItem("weighted")->SubItems) sums.push_back(subItem.SummedProbability);
    // Running sums of the weights divided by 4. The sub-item without a clip gets -1, which keeps
    // it out of the draw and adds nothing to the next sum.
    EXPECT_THAT(sums, ElementsAre(0.25, -1, 0.5, 1));
    // A hundred plays give a hundred letters, so the gap is never picked as a silence, and b is
    // followed by clips on either side of it.
    EXPECT_THAT(Picks("gapped", 100), AllOf(SizeIs(100), HasSubstr("ba"), HasSubstr("bc")));
    EXPECT_EQ(Picks("exclusive", 5), "bbbbb");
}

TEST_F(SoundLibrary, PlaysAreSpacedAndTheOldestGivesWay) {
    Entry("spaced", {"a"}, R"("MinTimeBetweenPlayCalls": 0.1)");
    Entry("two", {"long"}, R"("MaxInstanceCount": 2)");
    EXPECT_FALSE(Sound::Play("spaced")) << "There is no listener yet";
    Listen();
    EXPECT_TRUE(Sound::Play("spaced"));
    RunFor(0.05);
    EXPECT_FALSE(Sound::Play("spaced"));
    // A scheduled play is accepted although the interval that refused the plain one hasn't passed.
    EXPECT_TRUE(Sound::PlayScheduled("spaced", Mixer::Now() + 1, {}));

    std::vector<Sound::Playing> plays;
    // A frame after each play gives them different ages; the third play exceeds the limit of two
    // and sends the oldest into its fade.
    for (int i = 0; i < 3; ++i) plays.push_back(Sound::Play("two")), Frames();
    EXPECT_TRUE(plays[0]->IsFadingOut() && !plays[1]->IsFadingOut());
    // The one already fading is cut off first, so the second keeps playing at full.
    Sound::Play("two");
    EXPECT_TRUE(!plays[0]->IsPlaying() && !plays[1]->IsFadingOut());
}

TEST_F(SoundLibrary, VolumesMultiplyAndReachWhatPlays) {
    Entry("half", {R"({ "Clip": "long", "Volume": 0.5 })"});
    Entry("own", {"long"}, R"("Settings": { "PlayWithZeroVolume": true })");
    Listen();
    AudioController::Play("half");
    AudioSource& source = AudioObject::Live().at(0)->PrimaryAudioSource();
    // The volume reaches the source through a curve with the exponent 1.6: 0.5 becomes 0.3299.
    EXPECT_NEAR(source.Volume(), 0.3299, 1e-4);
    Sound::SetMasterVolume(0.995f);
    // A value this close to full is taken as full.
    EXPECT_EQ(Sound::MasterVolume(), 1);
    Sound::SetMasterVolume(0.5f);
    Sound::SetCategoryVolume("SFX", 0.8f);
    Frames(3);
    // Item 0.5, master 0.5 and category 0.8 multiply to 0.2 before the curve is applied; the
    // leading 0.5 is the level of the clip.
    EXPECT_NEAR(Level(), 0.5 * std::pow(0.2, 1.6), 1e-4);
    Sound::SetSoundMuted(true);
    EXPECT_EQ(source.Volume(), 0);
    Sound::SetSoundMuted(false);
    Sound::SetCategoryVolume("SFX", 0);
    EXPECT_EQ(source.Volume(), 0);
    // A play that would be silent is refused, unless its settings ask for it as those of "own" do.
    EXPECT_FALSE(Sound::Play("half"));
    EXPECT_EQ(Sound::Play("own")->PrimaryAudioSource().Volume(), 0) << "Settings of its own don't escape the switch";
}

TEST_F(SoundLibrary, APlacedSoundIsFainterFarAwayAndComesFromItsSide) {
    Entry("placed", {"long"}, R"("SpatialBlend": 1)");
    Entry("near", {"long"}, R"("SpatialBlend": 1, "OverrideAudioSourceSettings": true, "AudioSourceMinDistance": 2)");
    Listen();
    // At a distance of 16 with a minimum of 2 the clip's 0.5 falls to 0.5 * 2 / 16 = 0.0625. The
    // last recorded sample is the right side, where the sound stands, and Level reads the left.
    for (auto [sound, right] : {std::pair{"near", 0.0625}, {"placed", 0.25}}) {
        AudioController::Play(sound, Vector3(16, 0, 0));
        Frames(3);
        EXPECT_NEAR(recording.stereo.back(), right, 1e-3) << sound;
        EXPECT_LT(Level(), right / 2);
        Sound::StopAll();
        Frames();
    }
}

TEST_F(SoundLibrary, ARingOfSoundsEndsWithOneError) {
    Entry("ping", {Naming("pong")});
    Entry("pong", {Naming("ping")});
    Entry("self", {Naming("self")});
    Listen();
    // "ping" and "pong" name each other and "self" names itself. Both ways of playing must give
    // up, and together they may log one error.
    for (const char* sound : {"ping", "self"}) {
        EXPECT_FALSE(Sound::Play(sound) || Sound::PlayScheduled(sound, Mixer::Now() + 1, {}));
        EXPECT_TRUE(TookOneError(sound));
    }
}

TEST_F(SoundLibrary, WhatIsBrokenGivesOneErrorAndLeavesNothing) {
    // Keeps the first 500 bytes, far too few for the half second of samples that the clip had.
    Disk::Write(clips.GetPath() / "torn.wav", Disk::Read(clips.GetPath() / "a.wav")->substr(0, 500));
    Entry("torn", {"torn"}, R"("Loop": "LoopSequence")");
    Entry("lost", {"lost"});
    Entry("bare", {"a"}, R"("Settings": { "AudioObjectPrefab": null })");
    Listen();
    for (const char* sound : {"torn", "lost"}) {
        for (int i = 0; i < 2; ++i) Sound::Play(sound), Frames();
        EXPECT_TRUE(TookOneError(sound));
    }
    Sound::Play("bare");
    EXPECT_TRUE(TookOneError("Audio Prefab for sound bare is not set"));
    EXPECT_EQ(LiveCount(), 0u);
}

TEST_F(SoundLibrary, SoundsEndWithTheirParentOrSceneUnlessTheyAreToLast) {
    Entry("plain", {"long"});
    Entry("lasting", {"long"}, R"("DestroyOnLoad": false)");
    Listen();
    SceneObject &hidden = Build("{}"), &destroyed = Build("{}");
    // DestroyOnLoad set to false protects against a change of scene, not against the loss of the
    // parent.
    Sound::Playing first = Sound::Play("plain", hidden), second = Sound::Play("lasting", destroyed);
    hidden.SetActive(false);
    DestroyNow(&destroyed);
    EXPECT_FALSE(first || second || Sound::Play("plain", hidden));
    EXPECT_EQ(LiveCount(), 0u);
    EXPECT_THAT(hidden.Children(), IsEmpty());

    Sound::Play("plain");
    Sound::Playing lasting = Sound::Play("lasting");
    Data("scenes/Next.json", "{}");
    Scenes::Load("Next");
    Frames();
    EXPECT_THAT(AudioObject::Live(), ElementsAre(lasting.Get()));
    // The level of a single "long", so the plain sound has really left the mix.
    EXPECT_EQ(Level(), 0.5);
}

}
