/*
 * Follows one item in the player's stock until Item.Count() is reached. Collect and Spend add up
 * changes in progress, while Store and Bring read the stock itself, so their number can fall
 * again. Listening begins with the quest and not with the objective's own turn, so earlier changes
 * count too. Bring also waits for the claim of its quest, to take the goods.
 */
#include "game_steps/objectives/QuestLogicCollect.h"

#include "core/language/ExLocalization.h"
#include "core/language/Language.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "game_steps/objectives/ObjectiveParts.h"
#include "quests/lines/QuestActionsOrder.h"
#include "quests/lines/QuestData.h"
#include "quests/lines/QuestManager.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"
#include "ui_widgets/hints/ExItems.h"

FIELDS(QuestLogicCollect, QuestKind, Item, Task)
CONSTANTS(QuestLogicCollect, Name)

std::string QuestLogicCollect::Autoname() const { return "Collect: " + (Item.Data() ? Item.Name() : "null"); }

void QuestLogicCollect::OnQuestBegin() {
    Base::OnQuestBegin();
    if (QuestKind == Kind::Bring) heard.To<&QuestLogicCollect::OnClaimed>(QuestManager::OnQuestClaimed);
    if (PlayerItems* items = PlayerItems::Current())
        heard.To<&QuestLogicCollect::OnItemsUpdated>(items->ItemsUpdatedEvent);
}

void QuestLogicCollect::OnObjectiveStart() {
    // Enough may have come together before the objective's turn, and no further change need follow
    // to notice it.
    if (Progress() >= Item.Count()) Complete();
}

double QuestLogicCollect::Progress() {
    if (IsCounted()) return progress;
    // By then OnClaimed may have taken the goods, and the stock would make a finished objective
    // look unfinished.
    if (IsClaimed()) return Item.Count();
    return PlayerItems::Current() ? PlayerItems::Current()->ItemCount(Item.Id()) : 0;
}

void QuestLogicCollect::OnItemsUpdated(int id, double change) {
    if (change == 0 || id != Item.Id()) return;
    // Spending five arrives as -5 and becomes 5. A gain turns negative here and is left out below,
    // so it doesn't undo what was spent.
    if (QuestKind == Kind::Spend) change = -change;
    if (change > 0) progress += change;
    OnProgressUpdate();
    if (Progress() >= Item.Count()) Complete();
}

void QuestLogicCollect::OnClaimed(QuestData& quest, const ItemList&) {
    if (!OwnerActions() || OwnerActions()->OwnerQuest != &quest) return;
    // Listening has to stop before the removal, or the loss would come back through OnItemsUpdated
    // as a change of this very item.
    heard.Stop();
    PlayerItems::Current()->RemoveItem(Item);
}

std::optional<QuestActions::Objective> QuestLogicCollect::GetObjectivesInfo() {
    const ItemData* kind = Item.Data();
    const std::string name = Item.Name();
    const std::string task = Task.IsAssigned() ? Task.Text() : Language::Get("Quest" + ToText(QuestKind));
    return QuestActions::Objective(this, task + ": " + ExLocalization::CapitalLocalize(name),
                                   ObjectiveParts::HintOf(kind), kind ? kind->icon.Get() : nullptr, Progress(),
                                   Item.Count());
}

void QuestLogicCollect::Show() {
    if (QuestKind != Kind::Spend) ExItems::ShowProducerDefault(Item.Data());
}

JsonObject QuestLogicCollect::Serialize() {
    JsonObject json = Base::Serialize();
    if (IsCounted()) json.Set("p", progress);
    return json;
}

void QuestLogicCollect::Deserialize(const JsonObject& json) {
    constexpr int64_t mostProgress = 1'000'000'000'000;
    Base::Deserialize(json);
    // A save without "p" starts at zero, and the lower bound keeps progress from being negative.
    progress = double(json.GetWithin<int64_t>("p", 0, 0, mostProgress));
}
