/*
 * Turns the mode into a vote on tapping with priority 25: false for Block, true for Unblock, and
 * an empty one for Clear.
 */
#include "game_steps/entities/TutorialActionBlockEntity.h"

#include "engine/object/Fields.h"
#include "game_steps/targets/TapVotes.h"

FIELDS(TutorialActionBlockEntity, BlockMode)
CONSTANTS(TutorialActionBlockEntity, Name)

void TutorialActionBlockEntity::Begin() {
    constexpr uint8_t blockPriority = 25;
    const bool isClear = BlockMode == Mode::Clear;
    TapVotes::Cast(*this, isClear ? std::nullopt : std::optional(BlockMode == Mode::Unblock), blockPriority);
    Complete();
}
