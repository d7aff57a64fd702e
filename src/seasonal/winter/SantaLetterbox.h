#pragma once

#include "entities/repair/EntityUnlockable.h"

// Stands beside Santa's place: a tap on it is one on him.
class SantaLetterbox : public EntityUnlockable {
    OBJECT(SantaLetterbox, EntityUnlockable)
protected:
    void Init() override;

private:
    bool OnTap(bool isOwn);
};
