#pragma once

#include "engine/anim/TimelineClip.h"
#include "engine/system/Json.h"

namespace Engine {

// One clip of a playing track, as its mixer sees it.
struct TimelineInput {
    // Begins and Ends last one frame; Passes is both at once.
    enum class Phase : uint8_t { Waits, Begins, Runs, Passes, Ends, Over };

    bool BeginsNow() const { return phase == Phase::Begins || phase == Phase::Passes; }
    bool EndsNow() const { return phase == Phase::Ends || phase == Phase::Passes; }
    bool IsRunning() const { return phase == Phase::Begins || phase == Phase::Runs; }
    // What its fades leave of it at its time, whether it runs or not.
    float Fade() const;
    float Weight() const { return IsRunning() ? Fade() : 0; }

    const TimelineClip* clip;
    std::unique_ptr<TimelineBehaviour> behaviour;
    float fadeIn = 0, fadeOut = 0;
    float time = 0, timeBefore = 0;  // inside the clip, without its clipIn
    Phase phase = Phase::Waits;
};

// What a whole track does in one playing.
class TimelineMixer {
public:
    virtual ~TimelineMixer() = default;
    // Every frame, after the behaviours, also between clips. The moment has the timeline's own time.
    virtual void Mix(std::span<const TimelineInput> inputs, const TimelineMoment& moment) = 0;
    // At the timeline's end, and when it is stopped.
    virtual void OnStop(const TimelineMoment&) {}
};

// Clips that work on one object or component. Where one reaches into the next, it fades over into it.
class TimelineTrack : public Object {
    OBJECT(TimelineTrack, Object)
public:
    // "path" or "path/Class", from the player's object, which the empty path means.
    const std::string& TargetPath() const { return target; }
    // In the order of their starts.
    const std::vector<Owned<TimelineClip>>& Clips() const { return parsedClips; }
    // None for a track whose behaviours do all the work.
    virtual std::unique_ptr<TimelineMixer> CreateMixer(TimelinePlayer&) const { return nullptr; }

    void OnLoaded() override;

protected:
    // All its clips are of this class, so data needn't name it.
    virtual const TypeInfo& ClipType() const { return TimelineClip::StaticType(); }

private:
    std::string target;
    JsonValue clips;

    std::vector<Owned<TimelineClip>> parsedClips;
};

}
