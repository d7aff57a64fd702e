#pragma once

#include "engine/scene/Component.h"

class BubbleGroup;

// Beside a bubble group, or on whatever else hangs over a thing: moves it to where a finger finds it, but not away from
// the thing. Its parent is the anchor, whose own parent is the thing.
//
// It looks for a place beside the others when it appears, and again only after it has grown or moved, so nothing stirs
// under a finger when a neighbour goes. It comes out from under the display once the map rests. Over somebody who walks
// it does neither, and nobody makes way for it.
class BubbleClearance : public Component {
    OBJECT(BubbleClearance, Component)
public:
    // For who moves the group or its bubbles by other rules.
    static void Release(const BubbleGroup& group);

    void OnEnable() override;
    void OnDisable() override;
    void OnLateFrame() override;

private:
    Vector2 WayBesideOthers(float height) const;
    Vector2 WayIntoSight(const Rect& screen, std::span<const Rect> widgets, float height) const;
    std::optional<Vector2> FindWay(const Rect& from, const Rect& room, std::span<const Rect> widgets) const;

    static inline std::vector<Ref<BubbleClearance>> shown;

    // All of it in the plane that the camera faces, where nothing moves with the camera.
    Vector2 home;        // the anchor
    Rect own;            // what would be touched there
    Vector2 beside;      // the way from there to a place beside the others
    Vector2 wanted;      // the same, but out from under the display
    Vector2 shift;       // as it is seen, on its way there
    uint64_t sight = 0;  // the view for which it has come out
    bool stands = false, isSeen = false;
};
