#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Sprite;
}
class Area;

// Gives the sprite renderer beside it another picture from the payment for an area until that opens. No mode of
// AreaDecorElement tells this state from being out of reach. It must begin active.
class AreaPaidSign : public Component {
    OBJECT(AreaPaidSign, Component)
private:
    void OnWake() override;
    void Refresh();

    Ref<Area> area;
    Ref<Sprite> unpaid, paid;
};
