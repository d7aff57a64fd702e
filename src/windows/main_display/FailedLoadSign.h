#pragma once

#include "engine/scene/Component.h"

class Player;

// Shown as long as the local player's own farm is one that didn't load, so that nothing he does is saved. Its button
// tells more, with the ways on.
class FailedLoadSign : public Component {
    OBJECT(FailedLoadSign, Component)
public:
    void Explain();

    void OnWake() override;

private:
    void Refresh();
};
