/*
 * Sets up a looping script at the beginning: arrow and line at the entity, the tap, then the tool
 * pointed at in the window. The stages only guide and lead back to the first one; what completes
 * the step is the collected event, whichever stage is current.
 */
#include "game_steps/guided/TutorialPrefabCollectEntity.h"

#include "engine/object/Fields.h"
#include "entities/collectables/EntityCollectable.h"
#include "game_steps/dialogs/ExTutorialStageDialog.h"
#include "game_steps/economy/TutorialActionSelectReceipe.h"
#include "game_steps/guided/Guidance.h"
#include "game_steps/pointers/TutorialActionArrow.h"
#include "game_steps/taps/TutorialConditionNoWindows.h"
#include "game_steps/taps/TutorialStageClickEntity.h"
#include "quests/steps/TutorialActionGoTo.h"
#include "state/entities/EntityData.h"
#include "state/items/ItemData.h"

FIELDS(TutorialPrefabCollectEntity, DragItem, TextTap, TextSwap, SpeakerObject)
CONSTANTS(TutorialPrefabCollectEntity, Name)

void TutorialPrefabCollectEntity::OnBegin() {
    using enum UITutorialInterface::TutorialPosition;
    if (!GetTarget<EntityBase>()) return Complete();
    Listen<&Self::CheckComplete>(EntityCollectable::OnCollected);
    TutorialStage* atEntity = &AddStage<TutorialActionArrow>().Set(TutorialActionArrow::Mode::FirstEntity, AxisUp);
    // The script runs on to the tap or the drag while the line is still shown, so a next button
    // has no use.
    const ExTutorialStageDialog::Manner besideTheStep{.hideNextButton = true, .doNotWait = true};
    ExTutorialStageDialog::AddDialog(*this, TextTap, SpeakerObject, OverHead, besideTheStep);
    TutorialStage* tap = &AddStage<TutorialStageClickEntity>();
    TutorialStage* atTool = &ExTutorialStageDialog::AddDialog(*this, TextSwap, SpeakerObject, TopRight, besideTheStep);
    AddStage<TutorialActionSelectReceipe>().Data = DragItem;
    AddStage<TutorialActionArrow>().Set(TutorialActionArrow::Mode::UI2Entity);
    TutorialStage* drag = &AddStage<TutorialConditionNoWindows>();
    AddStage<TutorialActionGoTo>().Target = atEntity;

    // The stage pointers are copied because this is called after OnBegin has returned. In stages
    // other than these two it changes nothing.
    auto pointAgain = [=, this] {
        if (CurrentStage() == tap) StateChange(atEntity);
        else if (CurrentStage() == drag) StateChange(atTool);
    };
    Guidance::GiveWayToOtherWindows(*this, {&ThisTurn(), pointAgain});
}

void TutorialPrefabCollectEntity::CheckComplete(EntityCollectable& collected) {
    // Any target counts, not just the one pointed at, while other collected entities are ignored.
    if (std::ranges::count(Targets(), &collected, &Ref<EntityBase>::Get) > 0) Complete();
}

void TutorialPrefabCollectEntity::OnEnd() { Guidance::Clear(*this); }
