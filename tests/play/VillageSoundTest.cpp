/*
 * Listens to the game by recording the mix and looking in it for the clips that were started. Ear
 * notes the live sounds at each layout, and TakeHeard returns those begun since the last call that
 * can really be heard. It has to exist before the launch, or the sounds of loading would be
 * missed. The second test does without it and follows the pieces of music and the live sounds over
 * a longer time.
 */
#include "camera/sound/SoundDatabase.h"
#include "camera/sound/SoundManager.h"
#include "engine/scene/FrameLoop.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/Mixer.h"
#include "play/PlayTest.h"

using namespace testing;

namespace {

// Notes every play, and finds its clip again in the mix.
class Ear : public Object {
public:
    Ear() {
        // At its own pitch a clip can be compared sample by sample.
        for (Sound* sound : SoundDatabase::Instance())
            for (AudioSubItem& subItem : sound->SubItems) subItem.RandomPitch = 0;
        FrameLoop::OnLayout.Add<&Ear::Note>(this);
    }

    // The sounds of which at least a third of the level is in the mix, since the last call.
    std::multiset<std::string> TakeHeard() {
        std::multiset<std::string> heard;
        // A sound that plays on, such as the music, is noted again after the list was emptied. Its
        // start lies before the last call, so it isn't reported twice.
        for (const auto& [start, subItem] : std::exchange(plays, {}))
            if (start >= takenAt && ShareInMix(*subItem->Clip, start) > 0.33) heard.insert(subItem->Item->Name());
        takenAt = Mixer::Now();
        return heard;
    }

    // Projects the mix onto the clip: at half volume a sample of 0.5 is 0.25 in the mix, and 0.25
    // * 0.5 over 0.5 * 0.5 gives a share of 0.5. Other sounds mostly cancel out over the length of
    // the clip.
    double ShareInMix(AudioClip& clip, double start) const {
        const std::vector<int16_t>& values = clip.Data()->values;
        double common = 0, own = 0;
        // The recording holds left and right in turn, hence twice the index, and steps of two.
        auto at = RoundTo<size_t>((start - beganAt) * Mixer::Rate) * 2;
        for (size_t i = 0; i < values.size() && at < recording.stereo.size(); ++i, at += 2) {
            double value = values[i] / 32768.0;
            // Takes the louder side with its sign, so that a sound placed to one side isn't
            // underrated.
            common += value * std::max(recording.stereo[at], recording.stereo[at + 1], Fainter);
            own += value * value;
        }
        return common / own;
    }

private:
    static bool Fainter(float a, float b) { return std::abs(a) < std::abs(b); }
    // Runs once a frame, but a set of start and sound keeps one entry for a play that lasts many
    // frames.
    void Note() {
        for (AudioObject* object : AudioObject::Live())
            plays.emplace(object->StartedPlayingAtTime(), object->SubItem());
    }

    Mixer::Recording recording;
    // Stands after the recording, as members are set up in this order, and gives the time of its
    // first sample.
    double beganAt = Mixer::Now(), takenAt = 0;
    std::set<std::pair<double, const AudioSubItem*>> plays;
};

using VillageSound = PlayTest;

TEST_F(VillageSound, HarvestingBakingAndBuyingAreHeardOverTheMusic) {
    Ear ear;
    Launch();
    const AudioObject& music = *SoundManager::GetCurrentMusic();
    EXPECT_THAT(ear.TakeHeard(), AllOf(Contains("village_music"), SizeIs(Le(4)))) << "A load is no din";

    Harvest();
    Sow("wheat", All("field"));
    EXPECT_THAT(ear.TakeHeard(), IsSupersetOf({"harvest", "sow", "experience_get"}));
    Collect(The("bakery"));
    Make(The("bakery"), "bread");
    EXPECT_THAT(ear.TakeHeard(), IsSupersetOf({"factory_collect", "factory_start"}));
    Buy("field", {8, 0, -13});
    RunFor(2);
    EXPECT_THAT(ear.TakeHeard(), IsSupersetOf({"tap", "window_open", "purchase", "coins_spend"}));
    // A share near 1 means that the music is at full level and not pushed down by the other
    // sounds.
    EXPECT_NEAR(ear.ShareInMix(*music.SubItem()->Clip, music.StartedPlayingAtTime()), 1, 0.05);
}

TEST_F(VillageSound, WithoutASoundCardTheMusicTakesTurnsAndNothingPilesUp) {
    Launch();
    Harvest();
    Collect(The("bakery"));
    Make(The("bakery"), "bread");
    std::vector<std::string> pieces;
    bool breadWasHeard = false;
    // 500 steps of 0.2 make 100 seconds, enough for two changes of the piece.
    for (int step = 0; step < 500; ++step) {
        Frames(1, 0.2);
        const std::string& piece = SoundManager::GetCurrentMusic()->SubItem()->Clip->Name();
        // Noted on a change alone, so the list shows the order of the pieces and not the steps.
        if (pieces.empty() || pieces.back() != piece) pieces.push_back(piece);
        breadWasHeard |= !Sound::GetPlayingSoundObjects("factory_end").empty();
    }
    EXPECT_THAT(pieces, ElementsAre("music_morning", "music_evening", "music_morning"));
    EXPECT_TRUE(breadWasHeard);
    // The music is all that is left; the sounds of the harvest and the bakery have been released.
    EXPECT_THAT(AudioObject::Live(), SizeIs(1));
}

}
