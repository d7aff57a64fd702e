/*
 * Takes an entity from broken to repaired. A start passes the conditions, then the payment, then
 * StartTimer; CheckState waits for the finish time and announces it, and RepairComplete asks the
 * finishing price. A pack without prices goes through CheckState alone. The state is kept in
 * ComponentRepairableData, and since dialogs and payments answer later, each step asks again
 * whether it may still go on. Each way to the end passes through BecomeRepaired.
 */
#include "entities/repair/ComponentRepairable.h"

#include "core/time/Clocks.h"
#include "core/time/Delay.h"
#include "economy/pricing/Payment.h"
#include "engine/object/Fields.h"
#include "entities/repair/ComponentRepairableData.h"
#include "entities/repair/Repairs.h"
#include "state/entities/EntityBase.h"
#include "state/player/Player.h"
#include "ui/requests/GUIController.h"
#include "ui_widgets/messages/SoaringText.h"

FIELDS(ComponentRepairable)

namespace {

// Doesn't ask whether a repair has begun, because an unlock without time gets here without a
// start.
bool MayFinishRepair(const ComponentRepairableData& data) {
    return data.NeedsRepair() && Repairs::IsAtHome(*data.Entity());
}

bool MayStartRepair(const ComponentRepairableData& data) { return MayFinishRepair(data) && !data.IsRepairing(); }

void ShowPriceDialog(const BuildPrice& pack, const ItemList& price, Callback<> onConfirm) {
    GUIController::Elements elements{GUIController::AddItemsListBuy("", Item::Clones(price)),
                                     GUIController::AddButtonConfirm(std::move(onConfirm))};
    if (pack.useDialogMob) elements.push_back(GUIController::AddMob(pack.mobID, pack.startAnimation, pack.mobTag));
    GUIController::ShowDialog(pack.dialogTitleTag, elements);
}

void AskFinishingPrice(ComponentRepairableData& data, const BuildPrice& pack) {
    auto pay = [&data, &pack] { ComponentRepairable::TryRepairComplete(*data.Entity(), pack.FinalizePrice, data); };
    ShowPriceDialog(pack, pack.FinalizePrice, {&data, pay});
}

// The check comes again because a payment may end after the repair is done; this keeps OnRepaired
// to a single call. The state is set before the event, so listeners already see a repaired entity.
void BecomeRepaired(ComponentRepairableData& data) {
    if (!MayFinishRepair(data)) return;
    data.SetIsRepaired(true);
    data.ChangeVisibility(true);
    ComponentRepairable::OnRepaired(*data.Entity());
}

// The silent counterpart of the checks in RepairStart: a missing level or quest just leaves it
// waiting for the next check. With a time of 0 it is repaired here; with 30 it goes through
// RepairStart and the timer.
void UnlockIfAllowed(EntityBase& owner, ComponentRepairableData& data) {
    const BuildPrice& pack = *data.RepairingData();
    const std::string& questTag = data.UncompletedQuestTag().tag;
    if (owner.GetPlayer()->Level() < pack.repairedRequired->RequiredLevel) return;
    if (!pack.repairedRequired->IsUnlocked(false, questTag, questTag)) return;
    if (pack.time < 1) return BecomeRepaired(data);
    // The refusal of a limit is for a player who has tapped.
    if (pack.AppliesAt(data.RepairedOfItsKind()))
        Delay::Call({&owner, [&owner] { ComponentRepairable::RepairStart(owner); }});
}

}

// Starting

void ComponentRepairable::RepairStart(EntityBase& owner) {
    auto* data = owner.GetData<ComponentRepairableData>();
    const BuildPrice* pack = data && MayStartRepair(*data) ? data->RepairingData() : nullptr;
    if (!pack) return;

    UnlockConditionQuests& condition = *pack->repairedRequired;
    // The order decides which refusal the player sees: the level first, then the limit, then the
    // quests. Only one is shown for a tap.
    if (owner.GetPlayer()->Level() < condition.RequiredLevel)
        return SoaringText::Show(SoaringText::Named(owner.Name(), data->NeedLevelTag().Get(condition.RequiredLevel)));
    if (!pack->AppliesAt(data->RepairedOfItsKind())) return SoaringText::ShowTag("repair_limit");
    if (!condition.IsUnlocked(true, data->UncompletedQuestTag().tag, data->StartedQuestTag().tag)) return;

    // An empty price takes the same way as a paid one, only without the dialog.
    auto pay = [&owner, pack, data] { TryRepairStart(owner, pack->StartPrice, *data); };
    if (pack->StartPrice.empty()) pay();
    else ShowPriceDialog(*pack, pack->StartPrice, {data, pay});
}

void ComponentRepairable::TryRepairStart(EntityBase& owner, const ItemList& price, ComponentRepairableData& data) {
    // The dialog may have been open while the repair began some other way, and then nothing more
    // must be paid.
    if (MayStartRepair(data))
        Payment::Pay(price, {&data, [&owner, &data] { StartTimer(owner, data); }}, {}, owner.ViewGameObject());
}

void ComponentRepairable::StartTimer(EntityBase& owner, ComponentRepairableData& data) {
    // The pack is taken before the finish time is set: from then on RepairingData gives the first
    // pack, whichever one was started.
    const BuildPrice* pack = MayStartRepair(data) ? data.RepairingData() : nullptr;
    if (!pack) return;
    if (pack->time >= 1) {
        // Begun at 1000 with a time of 30, it ends at 1030 and counts as over from 1031.
        data.SetRepairingFinishTime(Clocks::Time() + pack->time);
        OnRepairStart(owner, data.RepairingFinishTime());
        CheckState(owner);
    } else if (pack->FinalizePrice.empty()) {
        BecomeRepaired(data);
    } else {
        // The start stays paid, however the player leaves the dialog.
        data.SetRepairingFinishTime(Clocks::Time() - 1);
        // One second in the past is enough for IsRepairTimeout, so the repair is over at once and
        // only the finishing price is open. A listener may destroy the owner, hence the check
        // before the dialog.
        RepairTimeout(owner);
        if (!owner.IsDestroyed()) AskFinishingPrice(data, *pack);
    }
}

// Waiting

void ComponentRepairable::CheckState(EntityBase& owner) {
    auto* data = owner.GetData<ComponentRepairableData>();
    if (!data || !data->NeedsRepair() || owner.IsDestroyed()) return;

    // Must be asked before IsRepairing, which stays true after the time is over; the other way
    // round it would wait again and never tell.
    if (data->IsRepairTimeout()) {
        Delay::RemoveQueue(data);
        RepairTimeout(owner);
        if (data->IsUnlockable()) BecomeRepaired(*data);
        // It was hidden under a pack without prices, and now needs a tap.
        else data->ChangeVisibility(true);
    } else if (data->IsRepairing()) {
        // One second later than the finish time, because the timeout needs the clock to be past
        // it. A check at exactly that second would find the repair still running.
        Delay::CallInQueueLate({data, [&owner] { CheckState(owner); }}, data, data->RepairingFinishTime() + 1);
    } else if (data->IsUnlockable() && Repairs::IsAtHome(owner)) {
        UnlockIfAllowed(owner, *data);
    }
}

// Finishing

void ComponentRepairable::RepairComplete(EntityBase& owner) {
    auto* data = owner.GetData<ComponentRepairableData>();
    if (!data || !MayFinishRepair(*data)) return;
    const BuildPrice* pack = data->RepairingData();
    if (pack && !pack->FinalizePrice.empty()) AskFinishingPrice(*data, *pack);
    else BecomeRepaired(*data);
}

void ComponentRepairable::TryRepairComplete(EntityBase& owner, const ItemList& price, ComponentRepairableData& data) {
    // The price is taken only while there is still something to repair, for instance not after a
    // second confirmation.
    if (MayFinishRepair(data))
        Payment::Pay(price, {&data, [&data] { BecomeRepaired(data); }}, {}, owner.ViewGameObject());
}
