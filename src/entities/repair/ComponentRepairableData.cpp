/*
 * Holds the saved state of one repair, and a register by kind of all that are repaired or begun.
 * The register's count chooses the pack in force, so the repair of one entity can change the terms
 * for the next of its kind. While a view is shown, the condition of the chosen pack is bound to
 * the player, and an automatic unlock listens for levels and quests to run CheckState again.
 * Loading goes through the same setters as play, which fills the register.
 */
#include "entities/repair/ComponentRepairableData.h"

#include "core/time/Clocks.h"
#include "engine/object/Fields.h"
#include "quests/lines/QuestManager.h"
#include "state/entities/EntityBase.h"
#include "state/entities/EntityData.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(ComponentRepairableData, isRepairable, hiddenBeforeUnlocked, needLevelTag, startedQuestTag, uncompletedQuestTag,
       repairingDataPacks)

void ComponentRepairableData::OnLoaded() {
    // The rest of the code follows each pack and its condition without asking for null, so the
    // gaps are removed or filled here.
    std::erase_if(repairingDataPacks, [](const BuildPrice* pack) { return !pack; });
    for (BuildPrice* pack : repairingDataPacks)
        if (!pack->repairedRequired) pack->repairedRequired = Make<UnlockConditionQuests>();
}

// The register

const ComponentRepairableData::Components* ComponentRepairableData::GetRepairedComponents(int kindId) {
    // A search, not the index operator, which would add an empty entry for each kind asked about.
    auto found = repairedComponentsDictionary.find(kindId);
    return found == repairedComponentsDictionary.end() ? nullptr : &found->second;
}

int ComponentRepairableData::GetRepairedCount(int kindId) {
    const Components* entries = GetRepairedComponents(kindId);
    return entries ? int(entries->size()) : 0;
}

int ComponentRepairableData::RepairedOfItsKind() const { return GetRepairedCount(GetEntityData().id); }

void ComponentRepairableData::MarkAsRepaired(ComponentRepairableData& data) {
    Components& entries = repairedComponentsDictionary[data.GetEntityData().id];
    // One entity counts once: it is entered when its repair begins, and again when it ends or is
    // loaded.
    if (!std::ranges::count(entries, Ref(&data))) entries.push_back(&data);
}

// The state

void ComponentRepairableData::SetIsRepaired(bool value) {
    isRepaired = value;
    if (value) MarkAsRepaired(*this);
}

void ComponentRepairableData::SetRepairingFinishTime(int64_t value) {
    repairingFinishTime = value;
    // Zero means not begun, so it is neither registered nor bound to the clock. An entry made
    // earlier stays.
    if (value <= 0) return;
    MarkAsRepaired(*this);
    Clocks::OnSetBack.AddOnce<&ComponentRepairableData::OnClockSetBack>(this);
}

// By the longest pack: which one it began with is not known any more.
void ComponentRepairableData::BoundRepair() {
    int longest = 0;
    // With packs of 30 and 600 seconds the bound is 600, even if the repair began with the one of
    // 30.
    for (const BuildPrice* pack : repairingDataPacks) longest = std::max(longest, pack->time);
    repairingFinishTime = Clocks::Bounded(repairingFinishTime, longest);
}

void ComponentRepairableData::OnClockSetBack() {
    BoundRepair();
    // The finish time may have moved, so the wait is set up anew, or the end is told if it is due.
    if (IsRepairing()) CheckState();
}

bool ComponentRepairableData::IsRepairTimeout() const { return IsRepairing() && Clocks::Time() > repairingFinishTime; }

BuildPrice* ComponentRepairableData::RepairingData() {
    if (repairingDataPacks.empty()) return nullptr;
    BuildPrice* first = repairingDataPacks.front();
    // Once begun, its own entry in the register has raised the count, so choosing by the count
    // would no longer give a steady answer.
    if (isRepaired || repairingFinishTime > 0 || repairingDataPacks.size() == 1) return first;

    auto applies = [count = RepairedOfItsKind()](const BuildPrice* pack) { return pack->AppliesAt(count); };
    // With limits of 1 and -1, a count of 0 gives the first pack and a count of 1 the second. The
    // last choice is kept as long as it applies.
    if (repairingData && applies(repairingData)) return repairingData;
    auto found = std::ranges::find_if(repairingDataPacks, applies);
    // The binding moves along with the choice, but only while there is a view, since OnViewDisable
    // is what releases it.
    if (repairingData && View()) repairingData->repairedRequired->Unsubscribe();
    // When no pack applies, the first one stands in, and RepairStart then refuses it by its limit.
    repairingData = found == repairingDataPacks.end() ? first : found->Get();
    if (View()) repairingData->repairedRequired->Init(Entity()->GetPlayer());
    return repairingData;
}

UnlockConditionQuests* ComponentRepairableData::RepairedRequired() {
    BuildPrice* pack = RepairingData();
    return pack ? pack->repairedRequired.Get() : nullptr;
}

bool ComponentRepairableData::IsUnlockable() {
    const BuildPrice* pack = isRepairable ? RepairingData() : nullptr;
    return pack && pack->IsFree();
}

// The view

void ComponentRepairableData::OnViewEnable(EntityView&) {
    if (!isRepairable) return;
    UnlockConditionPlayer::Init(RepairedRequired(), Entity()->GetPlayer());
    ComponentRepairable::OnViewEnabled(*Entity());

    // Asked after the check above, which may just have repaired it; then there is nothing left to
    // wait for.
    const bool waits = !isRepaired && IsUnlockable();
    if (waits) {
        heard.To<&Self::CheckState>(Player::OnLevelUp);
        heard.To<&Self::OnQuestBegin>(QuestManager::OnQuestBegin);
        heard.To<&Self::CheckState>(QuestManager::OnQuestComplete);
    }
    ChangeVisibility(!waits || !hiddenBeforeUnlocked);
}

// All packs: the one that was bound need not be the one in force now.
void ComponentRepairableData::OnViewDisable() {
    for (BuildPrice* pack : repairingDataPacks) pack->repairedRequired->Unsubscribe();
    heard.Stop();
}

void ComponentRepairableData::OnQuestBegin(QuestActionsOrder&, bool isNew) {
    if (isNew) CheckState();
}

void ComponentRepairableData::ChangeVisibility(bool visible) {
    constexpr uint8_t blockPriority = 100;
    // Showing what is not hidden does nothing. Hiding is carried out each time, because a new view
    // has to be switched off again.
    if (!std::exchange(isHidden, !visible) && visible) return;
    if (View()) View()->GetObject().SetActive(visible);
    auto* onMap = Entity()->GetData<ComponentMapObjectData>();
    if (!onMap) return;
    if (!visible) return onMap->IsClickableSet(this, false, blockPriority);
    // Withdrawn, not turned round: a "yes" of that weight would overrule a lesson's block.
    onMap->IsClickableReset(this);
    // It has left the grid, and takes its cells again.
    if (View()) onMap->OnViewEnable(*View());
}

// Saving

JsonObject ComponentRepairableData::Serialize() {
    if (!isRepairable) return JsonObject();
    return {{"isr", isRepaired ? "1" : "0"}, {"rtm", repairingFinishTime}};
}

void ComponentRepairableData::Deserialize(const JsonObject& json) {
    SetIsRepaired(json.Get("isr", 0) == 1);
    // Zero, the default, leaves it not begun; anything above enters it in the register, as
    // SetIsRepaired does for a finished one.
    SetRepairingFinishTime(json.GetWithin("rtm", int64_t(0), 0, Clocks::LastSecond));
    BoundRepair();
}
