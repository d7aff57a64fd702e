#pragma once

#include "engine/anim/ClipMixer.h"
#include "engine/scene/Component.h"

namespace Engine {

// Plays clips by name, one at a time; members stay as a clip leaves them. Hiding the object stops it.
//
//   "clipPlayer": { "clips": { "Show": "window/Show", "Hide": { "tracks": … } }, "defaultClip": "Show" }
class ClipPlayer : public Component {
    OBJECT(ClipPlayer, Component)
public:
    // Both are false for a clip that isn't there, so that nobody waits for its end. A clip that is playing goes on.
    bool Play(std::string_view name) { return CrossFade(name, 0); }
    bool CrossFade(std::string_view name, float seconds);
    void Stop() { mixer.Clear(); }

    bool IsPlaying() const { return !mixer.IsEmpty(); }
    bool IsPlaying(std::string_view name) const;
    // 0 for a clip that isn't there.
    float Length(std::string_view name) const;
    // Plays whenever the object is shown, unless `playAutomatically` is off.
    const std::string& DefaultClip() const { return defaultClip; }

    // In seconds, of a clip that is playing.
    float Time(std::string_view name) const;
    void SetTime(std::string_view name, float seconds);
    // Kept for later plays too.
    void SetSpeed(std::string_view name, float speed);
    // In lengths of the clip per second.
    void SetNormalizedSpeed(std::string_view name, float speed) { SetSpeed(name, speed * Length(name)); }

    void OnEnable() override;
    void OnDisable() override;
    void OnAnimate() override;

private:
    int PlaceOf(std::string_view name) const;
    void Sample();

    NameMap<Ref<AnimationClip>> clips;
    std::string defaultClip;
    bool playAutomatically = true;

    NameMap<float> speeds;
    std::set<std::string, std::less<>> missed;
    ClipMixer mixer;
    ClipEventQueue events;
    Pose pose;
};

}
