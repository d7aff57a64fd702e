#pragma once

#include "engine/ui/Envelope.h"

namespace Engine {

// Fades a tree, greys it, or lets touches pass through it. What has faded away still takes touches.
class Group : public Envelope {
    OBJECT(Group, Envelope)
public:
    float Alpha() const { return alpha; }
    void SetAlpha(float value);
    bool IsGrey() const { return grey; }
    void SetGrey(bool value);
    void SetTouchable(bool value) { touchable = value; }

    void Apply(Appearance& appearance) const override;

private:
    float alpha = 1;
    bool grey = false, touchable = true;
};

}
