/*
 * Adds a tent to the repair modes of the base. CheckState first brings the tent in step with the
 * repair data, then lets the base choose the mode. The tent's animator events arrive at
 * OnAnimationEvent, which enters the modes that were held back, and IsAnimated tells the base
 * whether such an event can come.
 */
#include "entities/repair/RepairableViewController.h"

#include "engine/object/Fields.h"
#include "entities/construction/tent/TentSpawner.h"
#include "entities/repair/ComponentRepairableData.h"
#include "state/entities/EntityBase.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(RepairableViewController, tent, soundOnUnpack, soundOnUnpackDelay)

void RepairableViewController::SubInit() {
    if (tent) {
        tent->onAnimatorEvent.AddOnce<&RepairableViewController::OnAnimationEvent>(this);
        if (map) tent->size = map->WorldSize();
        tent->Clean();
    }
    Base::SubInit();
    // Needs the data that the base has just looked up; the base's own first CheckState passes true
    // and so leaves the tent alone.
    SetTentMode();
    ComponentRepairable::OnRepairStart.AddOnce<&RepairableViewController::PlayStart>(this);
}

void RepairableViewController::PlayStart(EntityBase& entity, int64_t) {
    if (&entity == owner && data && !data->IsUnlockable()) PlayPurchase(entity.GetEntityData());
}

void RepairableViewController::CheckState(bool fromAnimation) {
    if (!fromAnimation) SetTentMode();
    Base::CheckState(fromAnimation);
}

void RepairableViewController::OnRepaired(EntityBase& entity) {
    if (&entity == owner && tent && tent->EventReciever()) {
        tent->FinishTent();
        PlayUnpacking();
    }
    Base::OnRepaired(entity);
}

void RepairableViewController::SetTentMode() {
    if (!tent || !data || !data->IsRepairable()) return;
    // The two tests don't exclude each other: when both hold, the tent is made and then completed.
    if (data->IsRepairing()) tent->MakeTent();
    if (data->IsRepairTimeout()) tent->CompleteTent();
}

// A repair that takes no time has no scaffold, whose opening would show the whole building.
bool RepairableViewController::IsAnimated() const { return !tent || tent->EventReciever(); }
