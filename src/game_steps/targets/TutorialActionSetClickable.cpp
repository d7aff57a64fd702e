/*
 * Translates IsClickable into a vote for TapVotes: Yes becomes true, No false, and Reset an empty
 * optional, which withdraws the vote.
 */
#include "game_steps/targets/TutorialActionSetClickable.h"

#include "engine/object/Fields.h"
#include "game_steps/targets/TapVotes.h"

FIELDS(TutorialActionSetClickable, IsClickable, Priority)
CONSTANTS(TutorialActionSetClickable, Name)

void TutorialActionSetClickable::Begin() {
    const bool isReset = IsClickable == ClickType::Reset;
    TapVotes::Cast(*this, isReset ? std::nullopt : std::optional(IsClickable == ClickType::Yes), Priority);
    Complete();
}
