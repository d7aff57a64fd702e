#pragma once

#include "engine/scene/Component.h"

class ModeSwitcher;

// The club's sign, in its members' look.
class VIPIconViewController : public Component {
    OBJECT(VIPIconViewController, Component)
public:
    void OnEnable() override;

private:
    Ref<ModeSwitcher> _mode;  // 0 for those who are no members, 1 for members
};
