/*
 * Polls ProfileTransfer while an offer stands and completes once it is gone; with no offer at the
 * start, it completes without enabling updates.
 */
#include "game_steps/friends/TutorialConditionTransferAnswered.h"

#include "engine/object/Fields.h"
#include "online/legacy/ProfileTransfer.h"

FIELDS(TutorialConditionTransferAnswered)
CONSTANTS(TutorialConditionTransferAnswered, Name)

void TutorialConditionTransferAnswered::Begin() {
    if (ProfileTransfer::IsOffering()) EnableUpdate();
    else Complete();
}

void TutorialConditionTransferAnswered::StageUpdate() {
    if (!ProfileTransfer::IsOffering()) Complete();
}
