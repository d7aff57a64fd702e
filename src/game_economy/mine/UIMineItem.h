#pragma once

#include "core/data/SoundId.h"
#include "game_economy/mine/EntityMine.h"

namespace Engine {
class Image;
}
class ResourceIndicator;

// A loose ore in the mine's window. It falls with a bounce, and flies to the counter when it is collected.
class UIMineItem : public Component {
    OBJECT(UIMineItem, Component)
public:
    const EntityMine::SharedOre& Target() const { return target; }
    virtual void Init(const EntityMine::SharedOre& ore);

    // In its layout.
    RoutineHandle Move(Vector3 start, Vector3 end, float time);
    RoutineHandle PlayGather(ResourceIndicator& counter);

    void OnDisable() override;

protected:
    virtual Routine PlayGatherAnimator(Ref<ResourceIndicator> counter);

private:
    Routine Fall(Vector3 start, Vector3 end, float time);

    Ref<Image> ItemImage;  // shows the first item; without one the view stays as it is
    SoundId GatherSound;   // at each landing, and in the counter

    EntityMine::SharedOre target;
    RoutineHandle moveRoutine, playGatherRoutine;
    bool isFalling = false, isGathered = false;
};
