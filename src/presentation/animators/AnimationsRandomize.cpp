/*
 * On each enable, sends every listed animator and clip player to a random point of its animation
 * and gives it a random speed. The two lists come from data or are filled once on load.
 */
#include "presentation/animators/AnimationsRandomize.h"

#include "engine/anim/Animator.h"
#include "engine/anim/ClipPlayer.h"
#include "engine/object/Fields.h"
#include "engine/system/Random.h"

FIELDS(AnimationsRandomize, SpeedRange, Animators, Legacy)

void AnimationsRandomize::OnLoaded() {
    // One entry in either list turns the search off for both kinds.
    if (!Animators.empty() || !Legacy.empty()) return;
    for (Animator* animator : GetObject().GetComponentsBelow<Animator>(true)) Animators.push_back(animator);
    for (ClipPlayer* player : GetObject().GetComponentsBelow<ClipPlayer>(true)) Legacy.push_back(player);
}

void AnimationsRandomize::OnEnable() {
    for (Animator* animator : Animators) {
        if (!animator) continue;
        // Replays the state it is already in, only from another point, so the choice of state
        // isn't disturbed.
        animator->Play(animator->CurrentState().shortNameHash, 0, Random::Value());
        animator->SetSpeed(RandomSpeed());
    }
    for (ClipPlayer* player : Legacy)
        if (player) Randomize(*player);
}

// A range of 0.8 to 1.2 and a random value of 0.25 give 0.9; the default range gives 1.
float AnimationsRandomize::RandomSpeed() const { return Lerp(SpeedRange.x, SpeedRange.y, Random::Value()); }

void AnimationsRandomize::Randomize(ClipPlayer& player) const {
    const std::string& clip = player.DefaultClip();
    // Time and speed are set only once the clip has been started by the fade.
    if (clip.empty() || !player.CrossFade(clip, 0.1f)) return;
    player.SetTime(clip, Random::Value());
    player.SetNormalizedSpeed(clip, RandomSpeed());
}
