#pragma once

#include "engine/object/Event.h"
#include "state/entities/ComponentController.h"
#include "state/items/Item.h"

class ComponentRepairableData;
class EntityBase;

// Makes any kind repairable, whatever its behaviour: a start price, a time on the game clock, a finishing price.
// RepairableViewModeController shows the state and takes the taps. For an entity without the component, and on a
// friend's farm, nothing is started, paid or repaired.
class ComponentRepairable : public ComponentController {
    OBJECT(ComponentRepairable, ComponentController)
public:
    ComponentRepairable() : ComponentController("Repairable", "Repairable Data") {}

    static inline Event<EntityBase&, int64_t /*finishTime*/> OnRepairStart;
    // Its time is over. Again at each check until it is repaired, also for a friend's.
    static inline Event<EntityBase&> OnRepairFinished;
    // Once, and never at a load.
    static inline Event<EntityBase&> OnRepaired;

    // Tells the player what is missing, or shows him the start price.
    static void RepairStart(EntityBase& owner);
    static void TryRepairStart(EntityBase& owner, const ItemList& price, ComponentRepairableData& data);
    // The start is paid.
    static void StartTimer(EntityBase& owner, ComponentRepairableData& data);

    // Does what is due: tells that the time is over, waits for that, or unlocks what needs no tap.
    static void CheckState(EntityBase& owner);
    static void OnViewEnabled(EntityBase& owner) { CheckState(owner); }
    static void RepairTimeout(EntityBase& owner) { OnRepairFinished(owner); }

    // Shows the finishing price, or repairs it where there is none.
    static void RepairComplete(EntityBase& owner);
    static void TryRepairComplete(EntityBase& owner, const ItemList& price, ComponentRepairableData& data);
};
