#pragma once

#include "side_features/daily/EntityDaily.h"

// The club house: a run of daily rewards for members.
class EntitySubscribtion : public EntityDaily {
    OBJECT(EntitySubscribtion, EntityDaily)
public:
    // The first-stage handler of its taps; it uses up every one.
    bool OnSelectFirst(bool isOwner);

protected:
    void Init() override;

private:
    bool isClickable = false;
};
