#pragma once

#include "engine/scene/Component.h"
#include "engine/system/Math.h"

class EntityBase;
class IdleBubbleView;
class Player;
namespace Engine {
class Animator;
class AnimatorController;
class Timeline;
class TimelinePlayer;
class TimelineTrack;
}

// Stands beside a TimelinePlayer while a script's cutscene plays there, and gives back what that has borrowed, however
// it ends. So it outlives steps that don't wait for it, but no load.
class CutsceneRun : public Component {
    OBJECT(CutsceneRun, Component)
public:
    // Ends what the player was playing. Asked for before the cutscene is set and played.
    static CutsceneRun& Prepare(TimelinePlayer& player);

    // The player's whole object goes when it stops.
    void SetIsCopy() { isCopy = true; }
    // The view of the i-th entity takes the place and the name of the object at the i-th path, and the tracks that
    // pointed there follow it. What is missing is one error, and the rest plays.
    void Bind(const std::vector<Ref<EntityBase>>& entities, const std::vector<std::string>& places);

private:
    // A track, and where in the tree its target stands.
    struct BindInfo {
        Ref<TimelineTrack> SourceObject;
        const TypeInfo* SourceTargetType;  // null for a scene object
        std::string Path;
    };
    // What an animator forgets with its controller.
    struct AnimatorMemory {
        explicit AnimatorMemory(Engine::Animator& animator);
        void GiveBack() const;

        Ref<Engine::Animator> Animator;
        Ref<AnimatorController> Controller;
        std::vector<std::pair<int32_t, float>> values;
        std::vector<std::pair<int32_t, float>> states;  // with their time, a layer each
    };
    struct EntityInfo {
        Ref<EntityBase> Entity;
        Ref<SceneObject> view, OriginalParent;
        std::optional<int> SortingOrder;
        std::optional<AnimatorMemory> animator;
        float height;
        Quaternion rotation;
        Vector3 scale;
    };

    TimelinePlayer& ThePlayer() const;
    std::vector<BindInfo> RecordBindings() const;
    void Place(EntityBase& entity, const std::string& path);
    void Rebind(const BindInfo& binding);
    void OnStopped();
    void Unbind();
    void ReleaseTracks(const SceneObject& view);
    void GiveBack(const EntityInfo& info);
    void OnBeforeLoad();

    Ref<Timeline> originalAsset;
    std::vector<EntityInfo> entititesUsed;
    bool isCopy = false;
};
