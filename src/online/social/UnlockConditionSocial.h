#pragma once

#include "economy/experience/UnlockConditionLevel.h"

// Opens at the level from which on the social network is offered, where there is one.
class UnlockConditionSocial : public UnlockConditionLevel {
    OBJECT(UnlockConditionSocial, UnlockConditionLevel)
public:
    using UnlockConditionLevel::Init;
    void Init() override;

protected:
    bool CheckUnlocked(bool showMessage) override;
};
