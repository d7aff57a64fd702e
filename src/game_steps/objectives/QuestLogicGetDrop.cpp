/*
 * Asks for an amount of one drawn item and takes it away at the end. OnGenerate draws among the
 * items that the player's level allows and puts item and amount into the tier; an empty target
 * makes ShouldAbandon drop the quest. From its start the objective follows item updates and
 * completes when the target could be removed from the player's items. OnOwnerEnd then removes it.
 */
#include "game_steps/objectives/QuestLogicGetDrop.h"

#include "core/collections/ExList.h"
#include "core/language/ExLocalization.h"
#include "core/language/Language.h"
#include "game_steps/objectives/ObjectiveParts.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"

FIELDS(QuestLogicGetDrop_Objective, Koef)
FIELDS(QuestLogicGetDrop::ItemLevelInfo, Item, MinLevel)
FIELDS(QuestLogicGetDrop, PossibleItems, DropRate, RewardPerItem)
CONSTANTS(QuestLogicGetDrop, Name, Description)

JsonObject QuestLogicGetDrop_Objective::Serialize() const {
    JsonObject json = Objective::Serialize();
    if (target) json.Set("i", target.Serialize());
    return json;
}

void QuestLogicGetDrop_Objective::Deserialize(const JsonObject& json) {
    Objective::Deserialize(json);
    const JsonObject saved = json.GetObject("i");
    // A save without an item clears the target instead of keeping the present one, so
    // ShouldAbandon sees that nothing was drawn.
    target = saved ? Item(saved) : Item();
}

void QuestLogicGetDrop::OnGenerate() {
    if (!Obj()) return;
    std::vector<const ItemData*> candidates;
    for (const ItemLevelInfo& info : PossibleItems)
        if (info.Item && Player::Current() && info.MinLevel <= Player::Current()->Level())
            candidates.push_back(info.Item);
    const ItemData* drawn = ExList::GetRandom(candidates);
    // The amount is what Koef collects yield on average at DropRate, rounded up: a Koef of 25 at
    // 0.1 gives 2.5, so 3 are asked for. With no candidate drawn, the target is set to an empty
    // item, which also clears an earlier one.
    Obj()->SetTarget(drawn ? Item(drawn, std::ceil(Obj()->Koef * DropRate)) : Item());
}

bool QuestLogicGetDrop::ShouldAbandon() { return Obj() && (!Target().Data() || Target().Count() <= 0); }

// Asks about exactly what OnOwnerEnd removes, amount included.
bool QuestLogicGetDrop::IsHeld() const { return PlayerItems::Current()->CanRemoveItem(Target()); }

void QuestLogicGetDrop::OnObjectiveStart() {
    // Also when it is held: until the stage ends he may still spend it.
    heard.To<&QuestLogicGetDrop::OnItemChanged>(PlayerItems::Current()->ItemsUpdatedEvent);
    if (IsHeld()) Complete();
}

void QuestLogicGetDrop::OnItemChanged(int itemId, double) {
    if (itemId != Target().Id()) return;
    OnProgressUpdate();
    if (IsHeld()) Complete();
}

void QuestLogicGetDrop::OnOwnerEnd() {
    // Listening ends before the items are taken, so that the removal can't come back as progress
    // through OnItemChanged.
    heard.Stop();
    if (PlayerItems* items = PlayerItems::Current(); items && Target()) items->RemoveItem(Target());
}

ItemList QuestLogicGetDrop::GetBonusReward() {
    return Obj() ? ObjectiveParts::Scaled(RewardPerItem, Target().Count()) : ItemList();
}

std::optional<QuestActions::Objective> QuestLogicGetDrop::GetObjectivesInfo() {
    const PlayerItems* items = PlayerItems::Current();
    const Item target = Target();
    return QuestActions::Objective(
        this, Language::Get("QuestGetDrop") + ": " + ExLocalization::CapitalLocalize(target.Name()),
        Language::Get("QuestGetDrop_hint"), items ? items->ItemCount(target.Id()) : 0, Obj() ? target.Count() : 1);
}
