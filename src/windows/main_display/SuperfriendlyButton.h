#pragma once

#include "engine/scene/Component.h"

// Shows its object at home, from the level on at which the social network is offered. Author it shown.
class SuperfriendlyButton : public Component {
    OBJECT(SuperfriendlyButton, Component)
public:
    void OnWake() override;

private:
    void Refresh();
};
