/*
 * Plays the step's timeline on the first TimelinePlayer found on a target's view, with a
 * CutsceneRun prepared beforehand so that the player gets its former timeline back.
 */
#include "game_steps/cutscenes/TutorialActionPlayCutsceneAtTarget.h"

#include "engine/anim/Timeline.h"
#include "engine/anim/TimelinePlayer.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "game_steps/cutscenes/CutsceneRun.h"
#include "state/entities/EntityBase.h"

FIELDS(TutorialActionPlayCutsceneAtTarget, Timeine, WaitForComplete)
CONSTANTS(TutorialActionPlayCutsceneAtTarget, Name)

void TutorialActionPlayCutsceneAtTarget::Begin() {
    const uint32_t begun = Phase();
    TimelinePlayer* player = nullptr;
    for (const EntityBase* entity : Targets())
        if (!player && entity) player = entity->GetViewComponent<TimelinePlayer>();
    if (!player) return Log::Error("No cutscene player was found on the targets", this);

    CutsceneRun::Prepare(*player);
    player->Play(Timeine);
    // Prepare stops an earlier cutscene, and a script that waited for that one may have moved on.
    if (!IsStillIn(begun)) return;
    if (WaitForComplete) Listen<&Self::OnStopped>(player->OnStopped);
    else Complete();
}
