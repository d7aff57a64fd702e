/*
 * Turns the state of a repair into a mode, and taps into the repair's next step. Init waits until
 * the player is loaded; SubInit then finds the repair data, listens to the static repair events
 * and sets the first mode. Those events aren't tied to one entity, so the handlers compare theirs
 * with owner. A change of state calls CheckState(false), which may hold a delayed mode back until
 * OnAnimationEvent calls CheckState(true).
 */
#include "entities/repair/RepairableViewModeController.h"

#include "core/time/Clocks.h"
#include "economy/pricing/GamePricing.h"
#include "economy/pricing/Payment.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "engine/system/Math.h"
#include "entities/repair/ComponentRepairableData.h"
#include "entities/repair/Repairs.h"
#include "presentation/switching/ModeSwitcher.h"
#include "state/entities/EntityBase.h"
#include "state/player/Player.h"
#include "ui/requests/GUIController.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(RepairableViewModeController, _modeSwitcher, delayedModes, customTitle, progressTitleTag)
METHODS(RepairableViewModeController, OnAnimationEvent)

void RepairableViewModeController::Init(EntityBase* entity, EntityData&) {
    if (!entity) return;
    owner = entity;
    map = entity->GetData<ComponentMapObjectData>();
    if (!map) Log::Error("empty ComponentMapObjectData on " + GetObject().Name(), this);
    Player::Current()->WhenLoaded(this, [this] { SubInit(); });
}

void RepairableViewModeController::SubInit() {
    data = owner ? owner->GetData<ComponentRepairableData>() : nullptr;
    // Without the data nothing is subscribed, and CheckState does nothing.
    if (!data) return Log::Error("empty ComponentRepairableData on " + GetObject().Name(), this);
    ComponentRepairable::OnRepairStart.AddOnce<&RepairableViewModeController::OnRepairStart>(this);
    ComponentRepairable::OnRepairFinished.AddOnce<&RepairableViewModeController::OnRepairFinished>(this);
    ComponentRepairable::OnRepaired.AddOnce<&RepairableViewModeController::OnRepaired>(this);
    if (data->NeedsRepair() && map) map->OnSelectFirst.AddOnce<&RepairableViewModeController::OnTap>(this);
    // No animation leads up to the first mode, so true lets even a delayed one in at once.
    CheckState(true);
}

// The mode

RepairableViewModeController::Modes RepairableViewModeController::Mode() const {
    // The number is cast as it is, so the switcher's modes must stand in the order of the enum,
    // from 0 for Broken to 3 for Normal.
    return _modeSwitcher ? Modes(_modeSwitcher->Mode()) : Modes::Broken;
}

void RepairableViewModeController::SetMode(Modes mode) {
    if (_modeSwitcher) _modeSwitcher->SetMode(mode);
    OnModeSet(mode);
}

void RepairableViewModeController::SetMode(Modes mode, bool fromAnimation) {
    // With Completed among delayedModes, a repair that runs out keeps its old mode until the
    // animation's event. If no event is to come, the view would stay there, so IsAnimated lets the
    // mode through.
    if (fromAnimation || !std::ranges::count(delayedModes, mode) || !IsAnimated()) SetMode(mode);
}

void RepairableViewModeController::CheckState(bool fromAnimation) {
    if (!data) return;
    // The first test that holds wins: a repair whose time is over shows as Completed even if it
    // still counts as running.
    SetMode(!data->NeedsRepair()      ? Modes::Normal
            : data->IsRepairTimeout() ? Modes::Completed
            : data->IsRepairing()     ? Modes::Repairing
                                      : Modes::Broken,
            fromAnimation);
}

void RepairableViewModeController::OnAnimationEvent(const std::string&) { CheckState(true); }

void RepairableViewModeController::OnRepairFinished(EntityBase& entity) {
    if (&entity == owner) CheckState(false);
}

void RepairableViewModeController::OnRepaired(EntityBase& entity) {
    if (&entity != owner) return;
    if (map) map->OnSelectFirst.Remove<&RepairableViewModeController::OnTap>(this);
    CheckState(false);
}

// Taps

bool RepairableViewModeController::OnTap(bool isOwner) {
    if (!isOwner) return true;
    if (!data || !data->NeedsRepair()) return false;
    // Asks the data and not the mode, which may lag behind while an animation plays.
    if (data->IsRepairTimeout()) ComponentRepairable::RepairComplete(*owner);
    else if (data->IsRepairing()) ShowProgress();
    else ComponentRepairable::RepairStart(*owner);
    return true;
}

void RepairableViewModeController::ShowProgress() {
    const BuildPrice* pack = data->RepairingData();
    GUIController::ShowProgress(owner->ViewGameObject(), data->RepairingFinishTime(), pack ? pack->time : 0,
                                customTitle ? progressTitleTag.Text() : Language::Get(owner->Name()),
                                {this, [this] { SpeedUp(); }});
}

void RepairableViewModeController::SpeedUp() {
    // The progress window may still be open when the repair has ended, so the state is checked
    // again before any gems are asked for.
    if (!data || !data->IsRepairing() || data->IsRepairTimeout() || !Repairs::IsAtHome(*owner)) return;
    // With the finish at 1000 and the clock at 940, the price is that of 60.
    const int remaining = TruncateTo(double(data->RepairingFinishTime() - Clocks::Time()));
    Payment::Pay(Item(Item::GemID(), GamePricing::SpeedUpPrice(remaining)), {this, [this] { EndTimer(); }}, {},
                 &GetObject());
}

void RepairableViewModeController::EndTimer() {
    if (!data) return;
    // Moves the finish into the past, so that the view and the component go on as for a repair
    // that ran out by itself.
    data->SetRepairingFinishTime(Clocks::Time() - 1);
    CheckState(false);
    if (owner) ComponentRepairable::CheckState(*owner);
}
