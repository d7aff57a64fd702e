/*
 * Plays timelines in steps of a quarter second and checks what they do to scene objects and in
 * which order clips start, pause and stop. NoteClip and NoteTrack are test types: the clip's
 * behaviour writes its note to heard with + or -, and the track's mixer adds one weighted sum to
 * mixed for each call. The player's OnStopped event adds "stopped" to the same list, so the end
 * can be placed among the clips. Playing builds the player with its three children and shows time
 * 0 before a test goes on.
 */
#include "engine/anim/Timeline.h"

#include "engine/anim/Animator.h"
#include "engine/anim/TimelinePlayer.h"
#include "engine/object/Fields.h"
#include "support/GameTest.h"

using testing::ElementsAre;

static std::vector<std::string> heard;
static std::vector<float> mixed;

class NoteClip : public TimelineClip {
    OBJECT(NoteClip, TimelineClip)
public:
    struct Behaviour : TimelineBehaviour {
        Behaviour(const NoteClip& clip, TimelinePlayer& player) : clip(clip), player(player) {}
        // The note is written first, because the two special notes end the player from inside its
        // own callback. After "perish" the player reference is dead, so nothing may use it here.
        void OnPlay(const TimelineMoment&) override {
            heard.push_back("+" + clip.note);
            if (clip.note == "stop") player.Stop();
            if (clip.note == "perish") DestroyNow(&player.GetObject());
        }
        void OnPause() override { heard.push_back("-" + clip.note); }
        // The behaviour refers to its clip and player without owning them, so both must outlive
        // it.
        const NoteClip& clip;
        TimelinePlayer& player;
    };
    std::unique_ptr<TimelineBehaviour> CreateBehaviour(TimelinePlayer& player) const override {
        return std::make_unique<Behaviour>(*this, player);
    }

    std::string note;
    float level = 0;
};
FIELDS(NoteClip, note, level)

class NoteTrack : public TimelineTrack {
    OBJECT(NoteTrack, TimelineTrack)
    struct Mixer : TimelineMixer {
        void Mix(std::span<const TimelineInput> inputs, const TimelineMoment&) override {
            // The new element starts at 0, so a call without active clips leaves a 0 in the list.
            float& sum = mixed.emplace_back();
            for (const auto& input : inputs) sum += input.Weight() * static_cast<const NoteClip*>(input.clip)->level;
        }
    };
    std::unique_ptr<TimelineMixer> CreateMixer(TimelinePlayer&) const override { return std::make_unique<Mixer>(); }
    // The cast in Mix relies on this: the clips of this track are NoteClips.
    const TypeInfo& ClipType() const override { return NoteClip::StaticType(); }
};
FIELDS(NoteTrack)

namespace {

void NoteStop() { heard.push_back("stopped"); }

class TimelineTest : public GameTest {
protected:
    // After its first frame, which shows the time 0.
    TimelinePlayer& Playing(std::string_view tracks) {
        auto& player = Build<TimelinePlayer>(Format(R"({ "timelinePlayer": { "timeline": { "tracks": [{0}] } },
            "children": [{ "name": "cart" }, { "name": "smoke" },
                { "name": "farmer", "animator": { "controller": { "states": { "idle": null, "wave": null } } } }] })",
                                                    tracks));
        root = &player.GetObject();
        // Subscribed before Play, so that a stop during the very first frame is heard too.
        player.OnStopped.Add<&NoteStop>();
        player.Play();
        Quarters(1);
        return player;
    }
    SceneObject& Child(std::string_view name) { return *root->FindChild(name); }
    // 0.25 has an exact binary form, so the summed times hit starts such as 0.5 without rounding.
    static void Quarters(int count) { Frames(count, 0.25); }

    Ref<SceneObject> root;
};

TEST_F(TimelineTest, ShowsMovesAndAnimatesItsObjects) {
    TimelinePlayer& player = Playing(R"(
        { "is": "ActivationTrack", "target": "smoke", "clips": [{ "start": 0.5, "length": 1 }] },
        { "is": "AnimatorTrack", "target": "farmer", "clips": [{ "start": 0.5, "length": 0, "state": "wave" }] },
        { "is": "AnimationTrack", "target": "cart", "clips": [
            { "clip": { "tracks": { "position.x": [[0, 0], [0.8, 8]] } } },
            { "start": 0.9, "length": 0.5, "fadeIn": 0.2, "fadeOut": 0.2, "clip": { "tracks": { "position.x": 0 } } }] })");
    EXPECT_FALSE(Child("smoke").IsActive());
    Quarters(2);
    EXPECT_TRUE(Child("smoke").IsActive());
    // A clip of length 0 still sets its state when its start is reached.
    EXPECT_TRUE(Child("farmer").GetComponent<Animator>()->CurrentState().IsName("wave"));
    // At 0.5 of 0.8 seconds on the way to 8: 0.5 / 0.8 * 8 = 5.
    EXPECT_FLOAT_EQ(Child("cart").LocalPosition().x, 5);
    Quarters(2);
    // At time 1 the second clip is 0.1 into its fade of 0.2, so its 0 and the held 8 weigh one
    // half each.
    EXPECT_NEAR(Child("cart").LocalPosition().x, 4, 1e-4) << "half faded in, from where the first clip ended";
    Quarters(2);
    EXPECT_FALSE(player.IsPlaying());
    // The second clip has faded out by 1.4, which leaves the end value of the first.
    EXPECT_FLOAT_EQ(Child("cart").LocalPosition().x, 8);
    EXPECT_TRUE(Child("smoke").IsActive()) << "a clip that reaches the end holds";
    EXPECT_THAT(heard, ElementsAre("stopped"));
}

TEST_F(TimelineTest, AMixerSeesOverlappingClipsFadeOverAndNoClipIsSkipped) {
    Playing(R"({ "is": "NoteTrack", "clips": [{ "note": "b", "start": 0.5, "level": 8 }, { "note": "a", "level": 4 },
                                              { "note": "c", "start": 1.55, "length": 0.1 },
                                              { "note": "d", "start": 1.9, "length": 0.1, "level": 1 }] })");
    Quarters(9);
    // One sum per frame from 0 to 2. A clip lasts 1 second unless told otherwise, so "a" and "b"
    // overlap from 0.5 to 1, and at 0.75 the sum is 4 / 2 + 8 / 2 = 6. At 2 the clip "d" reaches
    // the end of the timeline and still counts.
    EXPECT_THAT(mixed, ElementsAre(4, 4, 4, 6, 8, 8, 0, 0, 1));
    // "c" lies between the frames at 1.5 and 1.75; it is told of its start and end although no
    // frame falls inside it.
    EXPECT_THAT(heard, ElementsAre("+a", "+b", "-a", "-b", "+c", "-c", "+d", "-d", "stopped"));
}

TEST_F(TimelineTest, ATrackCanBeBoundToAnotherObjectWhileItPlays) {
    TimelinePlayer& player = Playing(R"({ "is": "AnimationTrack", "target": "cart",
        "clips": [{ "clip": { "tracks": { "position.x": [[0, 0], [1, 4]] } } }] })");
    const TimelineTrack& track = *player.GetTimeline()->Tracks()[0];
    Quarters(1);
    EXPECT_EQ(player.Binding(track), &Child("cart"));
    player.SetBinding(track, Child("farmer").GetComponent<Animator>());
    // Time 0.5: the farmer moves to 2, while the cart stays at the 1 it had when the binding
    // changed.
    Quarters(1);
    EXPECT_EQ(Child("cart").LocalPosition().x, 1);
    EXPECT_EQ(Child("farmer").LocalPosition().x, 2);

    // Without its target the track has nothing to move, but the timeline must still run to its end
    // and say so.
    DestroyNow(&Child("farmer"));
    Quarters(2);
    EXPECT_THAT(heard, ElementsAre("stopped"));
}

TEST_F(TimelineTest, EveryWayToStopIsToldOnce) {
    // The first two notes end the player from within OnPlay, the third hides its object from
    // outside. The clip "late" on the second track must never start, though eight quarters would
    // reach it.
    for (std::string note : {"stop", "perish", "hide"}) {
        Playing(Format(R"({ "is": "NoteTrack", "clips": [{ "note": "{0}" }] },
                          { "is": "NoteTrack", "clips": [{ "note": "late", "start": 0.5 }] })",
                       note));
        if (note == "hide") root->SetActive(false);
        Quarters(8);
        // The exchange also empties the list for the next round.
        EXPECT_THAT(std::exchange(heard, {}), ElementsAre("+" + note, "-" + note, "stopped"));
    }
}

TEST_F(TimelineTest, WhatIsMissingHangsNobody) {
    TimelinePlayer& player = Playing(R"({ "is": "LostTrack" },
        { "is": "ActivationTrack", "target": "nobody", "clips": [{ "length": 0.5 }] })");
    EXPECT_TRUE(TookOneError("LostTrack"));
    // The track of unknown class is dropped and the other one finds no target, yet its clip still
    // gives the timeline its length of 0.5.
    Quarters(2);
    // Without a timeline the player stops in the next frame and not inside Play.
    player.Play(nullptr);
    EXPECT_THAT(heard, ElementsAre("stopped")) << "who subscribes after Play still hears of its end";
    Quarters(1);
    EXPECT_THAT(heard, ElementsAre("stopped", "stopped"));
}

}
