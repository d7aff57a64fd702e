/*
 * Completes on the first OnPreClick after it begins, without asking what was clicked.
 */
#include "game_steps/taps/TutorialConditionAnyclick.h"

#include "camera/GameCamera.h"
#include "engine/object/Fields.h"

FIELDS(TutorialConditionAnyclick)
CONSTANTS(TutorialConditionAnyclick, Name)

void TutorialConditionAnyclick::Begin() { Listen<&Self::Complete>(GameCamera::OnPreClick); }
