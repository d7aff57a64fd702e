#pragma once

#include "entities/construction/TentShape.h"

class AnimatorEventReciever;

namespace Tent {

// On the template of the tent that a TentSpawner puts up.
class TentViewController : public TentShape {
    OBJECT(TentViewController, TentShape)
public:
    void Init(Vector3 footprint);
    Vector3 Size() const { return size; }
    // One that was never given a size takes its own.
    void Resize() override;

    AnimatorEventReciever* EventReceiver() const;

private:
    Ref<AnimatorEventReciever> eventReceiver;
};

}
