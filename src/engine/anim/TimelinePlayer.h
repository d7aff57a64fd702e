#pragma once

#include "engine/scene/Component.h"

namespace Engine {

class Timeline;
class TimelineTrack;

// Plays a Timeline on its object's tree, which stays as that leaves it. Switching it off or hiding it stops it.
class TimelinePlayer : public Component {
    OBJECT(TimelinePlayer, Component)
public:
    Timeline* GetTimeline() const;
    // Stops another one that is playing.
    void SetTimeline(Timeline* value);

    // It begins with the next turn of the animators, so OnStopped never comes from inside this call. One that is
    // playing goes on; a missing one is a warning, and ends at once.
    void Play();
    void Play(Timeline* value);
    void Stop();
    bool IsPlaying() const { return bool(playback); }
    float Time() const;
    // At the end, and at a stop.
    Event<TimelinePlayer&> OnStopped;

    // A scene object or a component: what the track's path leads to, until another is set. Without one it rests.
    Object* Binding(const TimelineTrack& track);
    void SetBinding(const TimelineTrack& track, Object* target);
    // For clips that name something of the scene, by a path from this object. What is missing is one warning.
    template <class T> T* Resolve(std::string_view path) { return dynamic_cast<T*>(Resolve(path, TypeName<T>())); }

    void OnEnable() override;
    void OnDisable() override;
    void OnAnimate() override;

private:
    struct Playback;

    Object* Resolve(std::string_view path, std::string_view className);
    void WarnOnce(const std::string& text);

    Ref<Timeline> timeline;
    bool playAutomatically = false;

    // Shared with the frame that is under way, since a clip may stop this playing or start another.
    std::shared_ptr<Playback> playback;
    std::map<uint64_t, Ref<Object>> bindings;
    std::set<std::string> warnings;
};

}
