/*
 * Gives steps that lead to a speed-up a shared beginning, pointer and end. With FreeSpeedup,
 * MakeFree is hooked into the price calculation and sets each price to zero; Finish or the undo
 * list removes the hook, whichever comes first. Derived steps supply UpdateStage, which is also
 * called again once other windows have closed.
 */
#include "game_steps/guided/SpeedUpStep.h"

#include "camera/GameCamera.h"
#include "economy/pricing/GamePricing.h"
#include "engine/object/Fields.h"
#include "game_steps/guided/Guidance.h"
#include "quests/steps/TutorialBase.h"
#include "state/entities/EntityBase.h"
#include "ui/pointers/FloatingGUI.h"
#include "ui_widgets/buttons/UISpeedUpButton.h"

FIELDS(SpeedUpStep, InstantComplete, FreeSpeedup, arrowPosition, arrowRotation)

void SpeedUpStep::OnBegin() {
    Guidance::GiveWayToOtherWindows(*this, {&ThisTurn(), [this] { UpdateStage(); }});
    if (!FreeSpeedup) return;
    GamePricing::TimePriceCalculate.AddOnce<&SpeedUpStep::MakeFree>(this);
    Undo().Add(this, [step = Ref<Self>(this)] {
        if (step) step->RestorePrices();
    });
}

void SpeedUpStep::OnEnd() {
    Guidance::Clear(*this);
    // Both are static, so a callback left in them would outlast the step.
    UISpeedUpButton::OnShow = UISpeedUpButton::OnHide = nullptr;
}

void SpeedUpStep::PointAtEntity(EntityBase& entity, Vector3 offset, bool zoomsAtOnce) {
    GameCamera::Allow(this, GameCamera::Restrictions::None, {},
                      [target = Ref<EntityBase>(&entity)] { return GameCamera::Getters{target.Get()}; });
    FloatingGUI::ArrowShow(Root(), entity.ViewGameObject(), offset);
    GameCamera* camera = GameCamera::Instance();
    // Without a camera the arrow and the allowance still stand; only the view isn't moved.
    if (!camera) return;
    camera->Show(entity.Position());
    camera->Zoom(GameCamera::ZoomLevel::Normal, zoomsAtOnce);
}

void SpeedUpStep::RestorePrices() { GamePricing::TimePriceCalculate.Remove<&SpeedUpStep::MakeFree>(this); }

// In a parallel branch, a step that has completed is ended only with the others.
void SpeedUpStep::Finish() {
    if (FreeSpeedup) RestorePrices();
    Complete();
}
