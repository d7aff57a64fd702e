#pragma once

#include "engine/object/Callback.h"
#include "engine/object/Routine.h"

class Player;

namespace PlayerNetworkUtilities {

// Gives the player that user id and loads him from the profile service, if it is a friend with ids there, else from the
// older server. When neither has a profile he stays as he is, or with loadDefaultOnError gets a new one.
// The routine is the player's, and ends with the load. `finished` learns whether a load ran and succeeded; it may be
// called before this returns. `beforeLoad` comes only when one is about to begin, while he is still as he was, and may
// lower its flag: then none does.
RoutineHandle LoadWebProfile(Player& player, std::string userId, bool loadDefaultOnError, Callback<bool> finished = {},
                             Callback<bool&> beforeLoad = {});

}
