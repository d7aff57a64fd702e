#pragma once

#include "engine/scene/Component.h"

// On a part of the interface that fills its parent: while a banner shows, it leaves out the room that one takes at
// the upper edge.
class UIBannerSpace : public Component {
    OBJECT(UIBannerSpace, Component)
public:
    // A length of the advertising service, whose unit is 1/160 inch, in the interface's unit.
    static float ToUnits(float length);
    // Pixels of the screen's upper edge that a banner covers now.
    static float Covered() { return covered; }

    void OnStart() override;

private:
    void MakeSpace(float height);
    void MakeNormal();

    static inline float covered = 0;
};
