#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Button;
}

// The club's place on the main display: a badge for members and a button for others, and at home only.
class SubscribtionInterfaceElementViewController : public Component {
    OBJECT(SubscribtionInterfaceElementViewController, Component)
public:
    void CheckState();

    void OnWake() override;
    void OnStart() override { CheckState(); }

private:
    Ref<Button> subscribtionIndicator, subscribtionButton;
};
