#pragma once

#include "engine/ui/Group.h"

// Hides what a bubble shows while a script keeps taps from it: it would beckon in vain.
class HeldBubble : public Group {
    OBJECT(HeldBubble, Group)
public:
    void OnEnable() override;
    void OnDisable() override;

private:
    Routine RefreshLater();
    void Refresh();
};
