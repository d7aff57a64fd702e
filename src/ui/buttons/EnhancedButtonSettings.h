#pragma once

#include "core/SpriteMode.h"
#include "core/data/MiniDatabase.h"
#include "core/data/SoundId.h"

struct EnhancedButtonLook : MiniDatabaseSettings {
    RECORD(EnhancedButtonLook, MiniDatabaseSettings)
    float Duration = 0.1f;
    // These three are factors of a part's rest scale and rest colour.
    Vector3 PressedSize{0.9f};
    Color PressedStartColor = Color::Black, PressedColor{0.37f, 0.37f, 0.37f};
    SpriteMode Mode = SpriteMode::Additive;
    SoundId PressSound = "tap";
};

// How each type of button answers a press. It has to wake before the buttons.
class EnhancedButtonSettings : public MiniDatabase<EnhancedButtonLook> {
    OBJECT(EnhancedButtonSettings, Component)
public:
    using Settings = EnhancedButtonLook;
};
