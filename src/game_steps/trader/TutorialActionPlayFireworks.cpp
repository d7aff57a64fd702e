/*
 * Starts the festival fireworks and completes straight after the call, without waiting for an end.
 */
#include "game_steps/trader/TutorialActionPlayFireworks.h"

#include "engine/object/Fields.h"
#include "windows/parts/FestivalFireworks.h"

FIELDS(TutorialActionPlayFireworks)
CONSTANTS(TutorialActionPlayFireworks, Name)

void TutorialActionPlayFireworks::Begin() {
    FestivalFireworks::Play();
    Complete();
}
