/*
 * Keeps target lists in numbered slots, so that a script can put its targets aside and take them
 * up again later. The slots belong to the root's run or, with UseGlobalStorage, to all scripts
 * together.
 */
#include "game_steps/targets/TutorialActionTargetsStore.h"

#include "camera/InputRestrictions.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "state/entities/EntityBase.h"

FIELDS(TutorialActionTargetsStore, Slot, Action, UseGlobalStorage)
CONSTANTS(TutorialActionTargetsStore, Name)

PerRun<TutorialActionTargetsStore::Slots> TutorialActionTargetsStore::Store;
TutorialActionTargetsStore::Slots TutorialActionTargetsStore::GlobalStore;

std::string TutorialActionTargetsStore::Autoname() const {
    return Format("{0}: {1}, Slot {2}", Base::Autoname(), Action, Slot);
}

void TutorialActionTargetsStore::Begin() {
    // Valid slots run from 0 to StoreSize - 1. Any other is logged and skipped, and the step still
    // completes, so the script goes on.
    if (Slot < 0 || Slot >= StoreSize) Log::Error(Format("There is no slot {0} for targets", Slot), this);
    else if (UseGlobalStorage || Root()) Apply(ChosenSlots()[size_t(Slot)]);
    Complete();
}

TutorialActionTargetsStore::Slots& TutorialActionTargetsStore::ChosenSlots() {
    // Root must not be null for the run's slots; Begin checks that first.
    return UseGlobalStorage ? GlobalStore : Store[*Root()];
}

void TutorialActionTargetsStore::Apply(StoredData& slot) {
    switch (Action) {
    case StoreAction::Clear: slot = {}; return;
    case StoreAction::Replace: slot = {Targets(), UITargets()}; return;
    case StoreAction::Add:
        std::ranges::copy(Targets(), std::back_inserter(slot.Entities));
        std::ranges::copy(UITargets(), std::back_inserter(slot.UI));
        return;
    case StoreAction::Load:
        // Entities that have gone since they were stored are dropped from the slot itself;
        // interface entries are loaded as they are.
        std::erase(slot.Entities, nullptr);
        Targets() = slot.Entities;
        UITargets() = slot.UI;
        return InputRestrictions::UpdateRestrictions(TargetsKey());
    }
}
