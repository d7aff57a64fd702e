#pragma once

#include "engine/ui/Envelope.h"

namespace Engine {

// Its tree is seen and touched only inside the upright rectangle around its frame.
class Mask : public Envelope {
    OBJECT(Mask, Envelope)
public:
    void Apply(Appearance& appearance) const override;
};

}
