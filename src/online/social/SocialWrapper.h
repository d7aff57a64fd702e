#pragma once

#include "engine/object/Callback.h"

// The connection to one social network.
class SocialWrapper : public Object {
public:
    virtual bool IsLoggedIn() const = 0;
    // The callback comes only on success; at once for a player who is logged in already.
    virtual void Login(Callback<> onLoggedIn) = 0;
    virtual void PostLevelUp(int level) = 0;
};
