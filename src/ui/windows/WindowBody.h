#pragma once

#include "engine/ui/Widget.h"

// Keeps a window on the screen: one that is too large is scaled down. It owns its object's scale, so the window's
// animations move `pop` and `slide` instead.
class WindowBody : public Widget {
    OBJECT(WindowBody, Widget)
public:
    void OnWake() override;
    void OnResized() override { Place(); }
    void OnMemberAnimated() override { Place(); }
    // How much of the screen a sheet at the lower edge covers from below once it has slid in, in pixels.
    float CoveredFromBelow() const;
    // For a window that stands higher beside some others.
    void SetPortraitRise(float value);
    // What its title and its cross take of the screen.
    Rect Head() const;

private:
    void FollowScreen();
    void Place();

    std::optional<Vector2> portraitSize;  // in place of the frame's, on an upright screen
    float portraitRise = 0;               // there it stands that much higher, clear of the corners' buttons
    Vector2 clearance{30, 48};            // on each side, for what stands out of the frame
    float pop = 1;                        // a factor of its scale
    float slide = 0;                      // at 1 it has left through the lower edge that it stands on

    std::optional<Vector2> landscapeSize;  // known once it has woken
    float appliedDrop = 0;
};
