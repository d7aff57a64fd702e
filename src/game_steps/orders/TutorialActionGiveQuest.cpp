/*
 * Makes one-item orders from goods the player holds and hands them to citizens, then completes in
 * the same call, whether or not that worked. Begin finds the order book, MakeOrders fills the gap
 * up to RequiredQuests, and HandOut gives the orders out. An order enters the book only together
 * with a citizen to ask for it.
 */
#include "game_steps/orders/TutorialActionGiveQuest.h"

#include "engine/object/Fields.h"
#include "engine/system/Random.h"
#include "entities/characters/EntityCitizen.h"
#include "quests/orders/Tasks.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemData.h"

FIELDS(TutorialActionGiveQuest, QuestType, RequiredQuests, RandomQuestCategory)
CONSTANTS(TutorialActionGiveQuest, Name)

void TutorialActionGiveQuest::Begin() {
    if (Tasks* book = FindBook()) {
        const std::vector<SharedOrder> orders = MakeOrders(*book);
        if (QuestType == Tasks::StaticType()) HandOut(orders, *book);
    }
    Complete();
}

Tasks* TutorialActionGiveQuest::FindBook() const {
    if (!QuestType || !Player::Current()) return nullptr;
    for (PlayerStoredBase* section : Player::Current()->Sections())
        if (section->DynamicType().IsA(*QuestType.Type())) return dynamic_cast<Tasks*>(section);
    return nullptr;
}

std::vector<SharedOrder> TutorialActionGiveQuest::MakeOrders(const Tasks& book) const {
    // Counts of our own: the player keeps what he has.
    ItemList candidates = Item::Clones(PlayerItems::Current()->GetItems([&](const Item& held) {
        return held.Count() >= 1 && held.Data() && held.Data()->Category() == RandomQuestCategory;
    }));
    std::vector<SharedOrder> orders;
    auto count = std::ranges::count_if(book.ActiveQuests(), &QuestInfo::IsPremade);
    // With RequiredQuests at 3 and one premade order open, count runs from 1 to 3 and two orders
    // are made, or fewer if the items run out first.
    for (; count < RequiredQuests && !candidates.empty(); ++count) {
        const auto chosen = candidates.begin() + Random::Range(0, int(candidates.size()));
        orders.push_back(std::make_shared<QuestInfo>());
        orders.back()->Tasks.emplace_back(chosen->Id(), 1);
        // Each order uses up one piece of the cloned count, so two held pieces end up in two
        // orders at most.
        chosen->SetCount(chosen->Count() - 1);
        if (chosen->Count() < 1) candidates.erase(chosen);
    }
    return orders;
}

void TutorialActionGiveQuest::HandOut(const std::vector<SharedOrder>& orders, Tasks& book) {
    auto mayTake = [](const EntityCitizen& citizen) { return !citizen.Quest() || !citizen.Quest()->IsPremade(); };
    std::vector<Ref<EntityCitizen>> citizens;
    for (EntityCitizen* citizen : PlayerEntities::Current()->GetEntities<EntityCitizen>())
        if (mayTake(*citizen)) citizens.emplace_back(citizen);
    // Citizens who already have an ordinary order move to the front, so they get the new ones
    // before idle citizens do.
    std::ranges::stable_partition(citizens, [](const EntityCitizen* citizen) { return bool(citizen->Quest()); });

    auto order = orders.begin();
    // Orders left over when the citizens run out are dropped without entering the book.
    for (EntityCitizen* citizen : citizens) {
        if (order == orders.end()) break;
        if (!citizen) continue;
        book.AddQuest(*order);
        citizen->GiveQuest(*order++);
    }
}
