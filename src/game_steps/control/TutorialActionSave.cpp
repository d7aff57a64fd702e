/*
 * Saves the current player's game and completes; with no current player it just completes.
 */
#include "game_steps/control/TutorialActionSave.h"

#include "engine/object/Fields.h"
#include "state/player/Player.h"

FIELDS(TutorialActionSave)
CONSTANTS(TutorialActionSave, Name)

void TutorialActionSave::Begin() {
    if (Player* player = Player::Current()) player->Save(true);
    Complete();
}
