#pragma once

#include "side_features/daily/EntityDaily.h"

// The town's daily chest: when the player arrives and a reward waits, its window opens by itself.
class EntityDailyDefault : public EntityDaily {
    OBJECT(EntityDailyDefault, EntityDaily)
public:
    static void Install();

protected:
    void OnViewEnable() override;

private:
    static void TakeTodays(int level);
    bool IsWaiting() const;
    void Select();
};
