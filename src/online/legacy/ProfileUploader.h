#pragma once

class Player;

// Sends the local player's profile to the older server after his first load and at each new session.
namespace ProfileUploader {

// At start-up.
void Init();
// Of the local player, once he is loaded.
void TryUploadProfile(Player& player, bool isFirstLoad = true);
// As last loaded or saved; never under the device's id, nor during a preview. Nobody learns how it ends.
void UploadProfile();

}
