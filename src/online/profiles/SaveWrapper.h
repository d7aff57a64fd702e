#pragma once

#include "online/remote/Remote.h"

// Tells the profile service of each save what the list of profiles shows, and offers a farm that was found on the
// older server.
namespace SaveWrapper {

// At start-up.
void Subscribe();
// Nothing without a player.
Remote::SaveFacts RemoteOnOnSaveProfile();
void OnOldGamingFound(const Gaming&);

}
