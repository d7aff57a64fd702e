#pragma once

#include "state/entities/EntityBase.h"

// A landmark that can't be entered: a tap only says so. It is never saved.
class EntityLocked : public EntityBase {
    OBJECT(EntityLocked, EntityBase)
public:
    bool OnTap(bool isOwn);
    JsonObject Serialize() override { return nullptr; }

protected:
    void Init() override;

private:
    std::string lockedMessage;  // as it stands; without one it names a level that nobody reaches
};
