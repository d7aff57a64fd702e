#pragma once

#include "engine/ui/Group.h"

// Grey while a script keeps touches from it, where it would look alive and do nothing.
class HeldGroup : public Group {
    OBJECT(HeldGroup, Group)
public:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Refresh();
};
