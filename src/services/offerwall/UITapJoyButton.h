#pragma once

#include "engine/scene/Component.h"

// Opens the offerwall, and shows itself only while that has something to offer.
class UITapJoyButton : public Component {
    OBJECT(UITapJoyButton, Component)
public:
    void Press();

    void OnWake() override;

private:
    void Refresh();
};
