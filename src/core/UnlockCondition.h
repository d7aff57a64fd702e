#pragma once

#include "engine/object/Event.h"
#include "engine/object/Type.h"

// The base of authored locks. Once it was found unlocked, it stays so.
class UnlockCondition : public Object {
    OBJECT(UnlockCondition, Object)
public:
    // At every TryUnlock that finds it unlocked, so a late subscriber is told too.
    Event<> OnUnlocked;

    // Kinds subscribe here to what may unlock them.
    virtual void Init() { isUnlocked = true; }
    virtual void Unsubscribe() {}

    bool IsUnlocked(bool showMessage = false);
    void TryUnlock();

protected:
    // With the flag it tells the player what is missing.
    virtual bool CheckUnlocked(bool showMessage) = 0;

    bool isUnlocked = false;
};
