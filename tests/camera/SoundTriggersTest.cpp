/*
 * Checks the parts that start sounds by themselves: the manager with its switches and music,
 * handlers on scene objects, clip events, tutorial steps and timelines. The constructor writes the
 * entries that the player's SoundManager names, so it has to run before Start. Effects are told by
 * the names of what plays in the SFX category, and music by its level or volume. Switches are
 * stored in the preferences and must outlive a restart, whereas a forced mute and a cutscene's
 * volume are temporary.
 */
#include "SoundTest.h"
#include "camera/sound/PlaySoundOnStart.h"
#include "camera/sound/SoundEventHandler.h"
#include "camera/sound/SoundManager.h"
#include "engine/anim/TimelinePlayer.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Preferences.h"
#include "quests/steps/TutorialBase.h"

using namespace testing;

namespace {

class SoundTriggers : public SoundTest {
protected:
    SoundTriggers() {
        // The one entry under Music, with a fade of a second; tests that need silence therefore
        // wait 1.1 s after switching music off.
        Entry("theme", {R"({ "Clip": "long", "FadeOut": 1 })"}, R"("MaxInstanceCount": 1)", "Music");
        for (const char* name : {"got", "spent", "grown"}) Entry(name, {"a"});
        Entry("hum", {"long"});
    }
    void Start() {
        StartPlayer(R"({ "parts": ["AudioListener", { "is": "SoundManager", "congrats": "grown",
            "soundsOnGet": [{ "id": "coins", "soundID": "got" }],
            "soundsOnSpend": [{ "id": "coins", "soundID": "spent" }] }] })");
    }
    static std::vector<std::string> Effects() {
        std::vector<std::string> names;
        // Restricted to one category so that the running theme doesn't appear among the effects.
        for (AudioObject* object : Sound::GetPlayingSoundObjectsInCategory("SFX"))
            names.push_back(object->AudioID()->Name());
        return names;
    }
};

TEST_F(SoundTriggers, TheSwitchesBeginOnAndStayAsTheyAreLeft) {
    Start();
    Preferences::Reload();
    EXPECT_EQ(Preferences::GetInt("SFX") + Preferences::GetInt("Music"), 2);
    EXPECT_EQ(Level(), 0.5);
    // A forced mute silences plays but leaves the switch and the current music as they were, so
    // lifting it restores both.
    SoundManager::ForceMute(true);
    EXPECT_FALSE(Sound::Play("got"));
    EXPECT_TRUE(SoundManager::Sfx() && SoundManager::GetCurrentMusic());
    SoundManager::ForceMute(false);
    EXPECT_TRUE(Sound::Play("got"));

    // Switched on again in the middle of the fade, whose end would otherwise silence music that is
    // meant to be heard.
    SoundManager::ToggleMusic(false);
    RunFor(0.5);
    SoundManager::ToggleMusic(true);
    RunFor(2);
    EXPECT_NEAR(Level(), 0.5, 1e-4) << "The pending mute must not strike";

    SoundManager::ToggleSound(false);
    SoundManager::ToggleMusic(false);
    // Lifting the forced mute must not turn on what the switches have turned off.
    SoundManager::ForceMute(false);
    EXPECT_FALSE(Sound::Play("got"));
    RunFor(1.1);
    EXPECT_EQ(Sound::GetCategoryVolume("Music"), 0);
    // Puts the volumes back to full, so that the silence after the restart can come from the
    // stored switches alone.
    for (const char* category : {"SFX", "Music"}) Sound::SetCategoryVolume(category, 1);
    Restart();
    EXPECT_FALSE(SoundManager::Sfx() || SoundManager::Music() || Sound::Play("got"));
    EXPECT_EQ(LiveCount(), 0u);
}

TEST_F(SoundTriggers, ItemsAndStoragesSoundButALoadDoesNot) {
    ItemKind("plank");
    Start();
    // Planks appear in neither list of the manager and stay silent; the upgrade that follows the
    // coins adds both "spent" and "grown".
    Give("plank", 1);
    Give("coins", 30);
    ASSERT_TRUE(Items().GetStorage("barn").TryUpgrade(nullptr, {}));
    EXPECT_THAT(Effects(), ElementsAre("got", "spent", "grown"));
    // Silenced before the reload, so that whatever is heard afterwards would come from loading the
    // stock.
    Sound::StopCategory("SFX");
    SaveAndReload();
    EXPECT_THAT(Effects(), IsEmpty());
    Give("coins", 3);
    EXPECT_THAT(Effects(), ElementsAre("got"));
}

TEST_F(SoundTriggers, AHandlerStopsItsOwnSoundAndNeverTheNextOnThatObject) {
    Start();
    auto& handler =
        Build<SoundEventHandler>(R"({ "parts": [{ "is": "SoundEventHandler", "remainOnDestroy": true }] })");
    auto& starter = Build<PlaySoundOnStart>(
        R"({ "parts": [{ "is": "PlaySoundOnStart", "audioID": "got", "PlayOnStart": true, "StopOnDisable": true }] })");
    Frames();
    handler.playSound("hum");
    // A second sound on the same handler replaces the first, which is why "hum" is missing
    // although it lasts ten seconds.
    handler.playSound("spent");
    EXPECT_THAT(Effects(), ElementsAre("got", "spent"));
    RunFor(1);
    // The half-second clips are over, and their sound objects may serve again for these plays.
    // Destroying the handler and hiding the starter must stop none of the three.
    for (int i = 0; i < 3; ++i) Sound::Play("hum");
    DestroyNow(&handler);
    starter.GetObject().SetActive(false);
    RunFor(2);
    EXPECT_THAT(Effects(), ElementsAre("hum", "hum", "hum"));
}

TEST_F(SoundTriggers, ASoundFadesOrBeginsAsItsObjectGoes) {
    Start();
    for (bool destroyed : {false, true}) {
        SceneObject& object = Build(R"({ "position": [3, 0, 0], "parts": [
            { "is": "PlaySoundOnStart", "audioID": "hum", "PlayOnEnable": true, "StopOnDisable": true },
            { "is": "PlaySoundOnStart", "audioID": "got", "PlayOnDisable": true }] })");
        Frames();
        // Hiding and destroying must sound alike: the hum fades instead of breaking off, and the
        // farewell starts as the object goes.
        destroyed ? DestroyNow(&object) : object.SetActive(false);
        RunFor(0.4);
        ASSERT_THAT(Effects(), ElementsAre("hum", "got"));
        // The farewell is the newest live object and stays where its owner stood, even when that
        // is destroyed.
        EXPECT_EQ(AudioObject::Live().back()->GetObject().Position(), Vector3(3, 0, 0));
        RunFor(0.7);
        EXPECT_THAT(Effects(), IsEmpty());
    }
    Build(R"({ "parts": [{ "is": "PlaySoundOnStart", "audioID": "got", "PlayOnDisable": true }] })");
    // Unloading disables the object too, but must not make it start a sound.
    Scenes::UnloadAll();
    EXPECT_EQ(LiveCount(), 0u);
}

TEST_F(SoundTriggers, ClipEventsAndStepsPlayTheirSounds) {
    Start();
    SoundManager::ToggleMusic(false);
    RunFor(1.1);
    Build(R"({ "parts": ["AudioSource", { "is": "PlaySoundAnimatorDirect", "source": "#" }, "SoundEventHandler",
        { "is": "ClipPlayer", "defaultClip": "all",
          "clips": { "all": { "events": [[0, "playSound", "hum"], [0.2, "stopSound"], [0.2, "Play", "c"]] } } }
    ] })");
    RunFor(0.1);
    EXPECT_THAT(Effects(), ElementsAre("hum"));
    RunFor(0.2);
    // The theme has faded out and the hum was stopped at 0.2, so c is alone in the mix; a hum
    // still running would add 8/16.
    EXPECT_EQ(Level(), 3.f / 16);

    Build(R"({ "parts": [{ "is": "PlayMusicOnStart", "audioID": "hum" }, "PlaySoundAnimator",
        { "is": "ClipPlayer", "defaultClip": "all",
          "clips": { "all": { "events": [[0.05, "PlaySound", "grown"]] } } }] })");
    RunFor(0.1);
    Build<TutorialBase>(R"({ "parts": ["TutorialBase"], "children": [
        { "parts": [{ "is": "TutorialActionPlaySound", "SoundName": "got" }] },
        { "parts": [{ "is": "TutorialActionSFX", "Sound": "spent" }] }] })")
        .Begin();
    EXPECT_THAT(Effects(), ElementsAre("hum", "grown", "got", "spent"));
    // Both steps finish as soon as they have started their sound, so the tutorial is over within
    // Begin.
    EXPECT_THAT(TutorialBase::Active(), IsEmpty());
}

TEST_F(SoundTriggers, ACutsceneSoundsAndTurnsTheMusicDownOnlyWhileItLasts) {
    Start();
    auto& player = Build<TimelinePlayer>(R"({ "position": [10, 0, 0], "scale": [-1, 1, 1], "parts": [
        { "is": "TimelinePlayer", "playAutomatically": true, "timeline": { "tracks": [
            { "is": "AudioFXTrack", "clips": [{ "Settings": { "Sound": "hum", "Position": [2, 1, 0], "Volume": 0.5 } }] },
            { "is": "TimelineBGMVolumeTrack", "clips": [{ "Volume": 0.3, "length": 5, "fadeIn": 2 }] }] } }] })");
    RunFor(1);
    AudioObject& effect = *Sound::GetPlayingSoundObjects("hum").at(0);
    // The position is local to the player, whose x scale is -1: 10 - 2 = 8.
    EXPECT_EQ(effect.GetObject().Position(), Vector3(8, 1, 0));
    EXPECT_EQ(effect.Volume(), 0.5);
    // Halfway through the two-second fade the music is already lower than the 0.65 of a straight
    // line from 1 to 0.3.
    EXPECT_NEAR(SoundManager::GetCurrentMusic()->Volume(), 0.575, 0.01);
    RunFor(2);
    EXPECT_NEAR(SoundManager::GetCurrentMusic()->Volume(), 0.3, 1e-4);
    player.Stop();
    EXPECT_EQ(SoundManager::GetCurrentMusic()->Volume(), 1);
}

}
