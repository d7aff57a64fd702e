/*
 * Each Wait queues the next one, which plays the sound and queues again. One that finds the object
 * hidden queues nothing, so the chain rests until OnEnable.
 */
#include "presentation/effects/RandomNoise.h"

#include "core/time/Delay.h"
#include "engine/object/Fields.h"
#include "engine/system/Random.h"
#include "presentation/effects/AudioController.h"

FIELDS(RandomNoise, sound, playOnEnable, minPauseSec, randomPauseSec)

std::string RandomNoise::RangePause() const {
    return Format("Pauses from {0} to {1} seconds", minPauseSec, int64_t(minPauseSec) + randomPauseSec);
}

void RandomNoise::OnDestroy() { Delay::RemoveQueue(this); }

void RandomNoise::Wait(bool play) {
    if (!GetObject().IsActiveInScene()) return;
    if (play) AudioController::Play(sound, GetObject().Position());
    // With 5 and 3, the pause is 5, 6 or 7 seconds.
    Delay::CallInQueueLate({this, [this] { Wait(true); }}, this, minPauseSec + Random::Range(0, randomPauseSec));
}
