/*
 * Leads the player to speed up a pet's timer in two stages: Select points at the pet, DoSpeedup at
 * the button. Showing or hiding the button switches the stage, and each switch redraws the
 * guidance through UpdateStage. The step finishes when the stored pet reports its reward ready,
 * not on the press itself.
 */
#include "game_steps/pets/TutorialActionSpeedUpTamagochi.h"

#include "camera/GameCamera.h"
#include "engine/object/Fields.h"
#include "game_steps/guided/Guidance.h"
#include "quests/steps/TutorialBase.h"
#include "side_features/pet/EntityTamagochi.h"
#include "ui/pointers/FloatingGUI.h"
#include "ui_widgets/buttons/UISpeedUpButton.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(TutorialActionSpeedUpTamagochi)
CONSTANTS(TutorialActionSpeedUpTamagochi, Name)

void TutorialActionSpeedUpTamagochi::OnBegin() {
    entityTamagochi = GetTarget<EntityTamagochi>();
    // Without a running timer its end would never come.
    if (!entityTamagochi || !entityTamagochi->RewardIsGenerating() || entityTamagochi->RewardIsReady())
        return Complete();

    Base::OnBegin();
    // The button may already be on show, and then no OnShow would come to set the stage.
    stage = UISpeedUpButton::Current(false) ? StageType::DoSpeedup : StageType::Select;
    Listen<&Self::OnRewardReady>(EntityTamagochi::OnRewardReady);
    UISpeedUpButton::OnShow = {&ThisTurn(), [this] { SetStage(StageType::DoSpeedup); }};
    UISpeedUpButton::OnHide = {&ThisTurn(), [this] { SetStage(StageType::Select); }};

    AddPause();
    const uint32_t begun = Phase();
    UpdateStage();
    // UpdateStage may have finished the step, so the pet is sped up only if the phase noted before
    // it still runs.
    if (InstantComplete && IsStillIn(begun) && !IsComplete() && entityTamagochi) entityTamagochi->SpeedUp();
}

void TutorialActionSpeedUpTamagochi::SetStage(StageType value) {
    stage = value;
    UpdateStage();
}

void TutorialActionSpeedUpTamagochi::UpdateStage() {
    if (IsComplete()) return;
    // Without the pet its reward event can't match any more, so the step ends instead of waiting.
    if (!entityTamagochi) return Finish();
    const uint32_t begun = Phase();
    Guidance::Clear(*this);
    // The phase and the pet are tested again, so that nothing is drawn for a step that ended
    // during the clearing.
    if (!IsStillIn(begun) || !entityTamagochi) return;
    if (stage == StageType::DoSpeedup) return PointAtButton();
    // The pointer is raised by the pet's TentHeight, or by 1 if it has no map data.
    const auto* onMap = entityTamagochi->GetMap();
    PointAtEntity(*entityTamagochi, AxisUp * (onMap ? onMap->TentHeight() : 1), /*zoomsAtOnce*/ true);
}

void TutorialActionSpeedUpTamagochi::PointAtButton() {
    const UISpeedUpButton* button = UISpeedUpButton::Current(false);
    // With no button there is nothing to point at until OnShow calls again.
    if (!button) return;
    UITargets() = {&button->GetObject()};
    GameCamera::Allow(this, GameCamera::Restrictions::Everything);
    if (const UISpeedUpButton* main = UISpeedUpButton::Current(true))
        FloatingGUI::ArrowShow(Root(), &main->GetObject(), arrowPosition, arrowRotation);
}

void TutorialActionSpeedUpTamagochi::OnRewardReady(EntityTamagochi& pet) {
    if (&pet == entityTamagochi) Finish();
}
