#pragma once

#include "core/SpriteMode.h"
#include "engine/object/Type.h"
#include "engine/system/Math.h"

// How the pictures of a room move: while a change is previewed, and when a new piece appears.
struct SlotEffects {
    struct Settings {
        RECORD(Settings)
        float duration = 0.1f, cycleDelay = 0.1f;
        bool useColors = true;
        Color startColor{0, 0, 0, 1}, endColor{0.37f, 0.37f, 0.37f, 1};
        SpriteMode mode = SpriteMode::Additive;
        bool useSize = true;
        Vector2 size{1};
        bool useSlide = true;
        Vector2 slide;
    };
    struct AppearEffect {
        RECORD(AppearEffect)
        std::string name;
        std::vector<Settings> effectOrder;  // one after the other
    };

    RECORD(SlotEffects)
    Settings cleanPreview, buildPreview;
    std::vector<AppearEffect> appearEffects;
};
