#pragma once

#include "core/time/DateTime.h"
#include "engine/object/Task.h"
#include "state/profile/ProfileDictionary.h"

class Player;

// Sends the local player's profile to the older server after his first load and at each new session.
namespace ProfileUploader {

// At start-up.
void Init();
// Of the local player, once he is loaded.
void TryUploadProfile(Player& player, bool isFirstLoad = true);
// As last loaded or saved; never under the device's id. Nobody learns how it ends.
void UploadProfile();
// Whether it arrived: not during a preview, nor while held back. The save that it becomes there is then known.
Task<bool> Upload(ProfileDictionary profile, std::string userId);

// The last save of that user on the server that holds nothing new for this device: it was uploaded from here, or its
// farm was taken. A save is known by the server's own time of it, which no change of this device's clock touches.
bool IsKnown(std::string_view userId, int saveTime);
void SetKnown(std::string_view userId, int saveTime);

// The server keeps one save. Where this device had to start from a backup or with a new farm, that may be all that is
// left of another one, so nothing is uploaded, over any number of starts, until the player has been offered it.
// What he plays meanwhile makes it no older: it is compared with the farm's last save of when that began.
bool IsHeldBack();
DateTime LastSave();
void HoldBack(DateTime lastSave = LastSave());
void Release();

}
