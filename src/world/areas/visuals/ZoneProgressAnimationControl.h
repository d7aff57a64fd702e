#pragma once

#include "engine/object/Listening.h"
#include "engine/scene/Component.h"

class Area;
class ZoneProgressAnimation;

// While it is enabled, it keeps an animation over each area whose timer runs.
class ZoneProgressAnimationControl : public Component {
    OBJECT(ZoneProgressAnimationControl, Component)
public:
    void UpdateAreaAnimation(Area& area);

private:
    void OnEnable() override;
    void OnDisable() override;
    void OnUnlocked(Area& area, bool /*open*/) { UpdateAreaAnimation(area); }

    Ref<ZoneProgressAnimation> animationPrefab;
    std::map<int, Ref<ZoneProgressAnimation>> animatedAreas;  // by the area's index
    Listening heard{this};
};
