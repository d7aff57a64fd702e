/*
 * Plays a cutscene with the step's targets as actors, then goes on at once or waits until it
 * stops. Begin takes the scene's player or a fresh copy, has CutsceneRun prepare and bind it, and
 * only then starts it. End stops a cutscene that is still waited for, which makes the run give
 * back its views.
 */
#include "game_steps/cutscenes/TutorialActionPlayCutscene.h"

#include "camera/GameCamera.h"
#include "engine/anim/TimelinePlayer.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "game_steps/cutscenes/CutsceneRun.h"
#include "state/entities/EntityBase.h"

FIELDS(TutorialActionPlayCutscene, Target, WaitForComplete, isAsset, atTarget, EndTargetPositions)
CONSTANTS(TutorialActionPlayCutscene, Name)

void TutorialActionPlayCutscene::Begin() {
    const uint32_t begun = Phase();
    if (GameCamera* camera = GameCamera::Instance()) camera->StopFollow();
    TimelinePlayer* player = isAsset && Target ? MakeCopy() : Target.Get();
    // It may have waited hidden.
    if (player) player->GetObject().SetActive(true);
    // Where nothing can play, nothing would ever end.
    if (!player || !player->IsActiveAndEnabled()) {
        Log::Error("There is no cutscene to play", this);
        return Complete();
    }

    CutsceneRun& run = CutsceneRun::Prepare(*player);
    if (isAsset) run.SetIsCopy();
    run.Bind(Targets(), EndTargetPositions);
    player->Play();
    // A script that waited for an earlier playing may have moved this one on.
    if (!IsStillIn(begun)) return;
    if (!WaitForComplete) return Complete();
    // Set only when waiting, so that End leaves alone a cutscene that the script has already
    // passed.
    realTarget = player;
    Listen<&Self::OnStopped>(player->OnStopped);
}

void TutorialActionPlayCutscene::End() {
    // Cleared before Stop, so that whatever the stop sets off finds nothing more to stop here.
    if (TimelinePlayer* player = std::exchange(realTarget, nullptr)) player->Stop();
}

TimelinePlayer* TutorialActionPlayCutscene::MakeCopy() {
    TimelinePlayer& copy = Instantiate(*Target, Target->GetObject().Parent());
    if (const auto* entity = atTarget ? GetTarget<EntityBase>() : nullptr)
        copy.GetObject().SetPosition(entity->ViewObjectWorldPosition());
    return &copy;
}
