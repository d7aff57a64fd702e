/*
 * Asks for a sum of one item that fits what the player's producers of it yield. OnGenerate sizes
 * the goal and writes it into the ObjectiveMoney tier, which is also what gets saved. From
 * OnObjectiveStart on, each gain of the item adds to the tier's Progress. ClickCount serves as the
 * cost and as the factor of the bonus reward, and below 1 it drops the quest.
 */
#include "game_steps/objectives/QuestLogicCollectMoney.h"

#include "core/language/ExLocalization.h"
#include "core/text/ShortNumbers.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/draw/Sprite.h"
#include "entities/producers/EntityProducer.h"
#include "game_steps/objectives/ObjectiveParts.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemData.h"
#include "ui/requests/GUIController.h"
#include "ui_widgets/messages/SoaringText.h"

FIELDS(ObjectiveMoney, Koef)
FIELDS(QuestLogicCollectMoney, ItemType, RewardPerClick)
CONSTANTS(QuestLogicCollectMoney, Name, Description)

static constexpr double mostMoney = 1e12, sumWithoutTier = 500;

// The tier

JsonObject ObjectiveMoney::Serialize() const {
    JsonObject json = Objective::Serialize();
    json.Set("p", Progress);
    json.Set("m", Required);
    json.Set("c", ClickCount);
    return json;
}

void ObjectiveMoney::Deserialize(const JsonObject& json) {
    Objective::Deserialize(json);
    Required = double(json.GetWithin<int64_t>("m", 0, 0, int64_t(mostMoney)));
    Progress = double(json.GetWithin<int64_t>("p", 0, 0, int64_t(mostMoney)));
    ClickCount = json.GetWithin("c", -1, -1, ObjectiveParts::MostProgress);
    // Without a usable saved count one is worked out here. It takes in every producer on the farm,
    // whereas OnGenerate counts only those with a recipe for ItemType, an item the tier doesn't
    // know.
    if (ClickCount >= 1) return;
    const PlayerEntities* farm = PlayerEntities::Current();
    ClickCount = farm ? CeilTo(Koef * float(farm->GetEntities<EntityProducer>().size())) : 0;
}

// The objective

FoundEntities<EntityProducer> QuestLogicCollectMoney::Producers() const {
    const PlayerEntities* farm = PlayerEntities::Current();
    if (!farm || !ItemType) return {};
    return farm->GetEntities<EntityProducer>([this](const EntityProducer& producer) {
        const auto* jobs = producer.GetData<ComponentJobQueueData>();
        // OnGenerate and Show use the job queue of each producer found here, and OnGenerate its
        // recipe, without testing for null. They rely on this condition.
        return jobs && jobs->GotRecipe(ItemType.Get());
    });
}

void QuestLogicCollectMoney::OnGenerate() {
    if (!Obj()) return;
    const auto producers = Producers();
    float sum = 0;
    for (const EntityProducer* producer : producers)
        sum += float(producer->GetData<ComponentJobQueueData>()->GetRecipe(ItemType.Get())->Item.Count());
    Obj()->Progress = 0;
    // The sum is rounded up to a full hundred. Three producers that yield 50 each, with a Koef of
    // 2.5, give 375, then 3.75 hundreds, then 4, so 400 is required. Without producers it is 0.
    Obj()->Required = std::ceil(sum * Obj()->Koef * 0.01f) * 100.0;
    Obj()->ClickCount = CeilTo(Obj()->Koef * float(producers.size()));
}

int QuestLogicCollectMoney::GetCost() const {
    constexpr int unknown = -100;
    // The negative value tells a missing tier or farm apart from a real count of zero.
    return Obj() && PlayerEntities::Current() ? Obj()->ClickCount : unknown;
}

void QuestLogicCollectMoney::OnObjectiveStart() {
    // A loaded tier may already be full, and then there is nothing to listen for.
    if (Obj()->Required <= Obj()->Progress) return Complete();
    Listen<&QuestLogicCollectMoney::OnItemChanged>(PlayerItems::Current()->ItemsUpdatedEvent);
}

void QuestLogicCollectMoney::OnItemChanged(int itemId, double change) {
    // Only gains count, so spending the item doesn't lower Progress.
    if (change <= 0 || !ItemType || itemId != ItemType->id || !Obj()) return;
    Obj()->Progress += change;
    OnProgressUpdate();
    if (Obj()->Required <= Obj()->Progress) Complete();
}

ItemList QuestLogicCollectMoney::GetBonusReward() {
    return Obj() ? ObjectiveParts::Scaled(RewardPerClick, Obj()->ClickCount) : ItemList();
}

std::optional<QuestActions::Objective> QuestLogicCollectMoney::GetObjectivesInfo() {
    const std::string name = ItemType ? ItemType->Name() : "null";
    // Without a tier a fixed sum stands in, so that the text can still be put together.
    const double required = Obj() ? Obj()->Required : sumWithoutTier;
    return QuestActions::Objective(
        this, Language::Get("QuestMoneyCollect", ExLocalization::CapitalLocalize(name), ToStringShortened(required)),
        Language::Get(name + "_info"), ItemType ? ItemType->icon.Get() : nullptr, Obj() ? Obj()->Progress : 0,
        required);
}

void QuestLogicCollectMoney::Show() {
    if (!OwnerActions()) return;
    const auto producers = Producers();
    FoundEntities<EntityProducer> ready;
    for (EntityProducer* producer : producers)
        if (producer->GetData<ComponentJobQueueData>()->GotDrop()) ready.Add(producer);
    // Producers with a drop waiting are preferred. If there are none, any producer of the item is
    // pointed at and the message explains that nothing is ready. With no producer at all, the shop
    // opens instead.
    if (ObjectiveParts::PointAt(*this, ready)) return;
    if (!ObjectiveParts::PointAt(*this, producers)) return GUIController::ShowShop();
    SoaringText::ShowTag("QuestMoneyNoTargets");
}
