/*
 * Spends the player's coins and goods on buildings, repairs, land, upgrades, rooms, roads and
 * storages. Spend clears savingFor and then runs its steps by rank. A price that Affords turns
 * down becomes savingFor if nothing is there yet, and from then on it holds back other spending on
 * the same items, except for quests. What is bought waits in sites until it is due, and Build
 * completes it in a later round. The savings outlast Spend: MakeRoom may still set them, and the
 * next needs.Plan reads them.
 */
#include "play/simulated/Spending.h"

#include "economy/production/ComponentJobQueueData.h"
#include "economy/shop/ComponentShopData.h"
#include "economy/shop/EntityBuildData.h"
#include "economy/shop/ExShop.h"
#include "economy/upgrades/ComponentUpgradesData.h"
#include "entities/construction/EntityBuilder.h"
#include "entities/producers/EntityYard.h"
#include "entities/repair/ComponentRepairableData.h"
#include "entities/repair/EntityRepairable.h"
#include "game_steps/objectives/QuestLogicBuild.h"
#include "game_steps/objectives/QuestLogicBuyArea.h"
#include "game_steps/objectives/QuestLogicExtendStorage.h"
#include "game_steps/repair/QuestLogicRepair.h"
#include "play/simulated/Knowledge.h"
#include "side_features/interiors/InteriorController.h"
#include "state/entities/EntityDatabase.h"
#include "tourists/tourists/EntityAttraction.h"
#include "town/roads/Path.h"
#include "world/areas/AreaManager.h"
#include "world/objects/VCRepositionEntities.h"

namespace Simulated {

// An item may stand in the list more than once, so its counts are added up.
static double CountIn(const ItemList& items, int id) {
    double count = 0;
    for (const Item& item : items)
        if (item.Id() == id) count += item.Count();
    return count;
}

static bool IsAskedToRepair(const EntityBase& ruin) {
    return std::ranges::any_of(OpenTasks(), [&](const QuestLogic* task) {
        auto* repair = dynamic_cast<const QuestLogicRepair*>(task);
        return repair && repair->Target == &ruin.GetEntityData();
    });
}

// Tests a price and notes it, but doesn't pay: that is left to the caller.
bool Spending::Affords(const ItemList& price, bool isForQuest) {
    // Saving for 100 coins with 130 in stock, he may spend 30 but not 31. Items that he isn't
    // saving for don't count.
    const bool putsOff = std::ranges::any_of(savingFor, [&](const Item& saved) {
        const double cost = CountIn(price, saved.Id());
        return cost > 0 && Items().ItemCount(saved.Id()) - cost < saved.Count();
    });
    if (Items().CanRemoveItems(price) && (isForQuest || !putsOff)) return true;
    // The first price that is turned down stays the goal, and later ones don't replace it.
    if (savingFor.empty()) savingFor = price;
    return false;
}

void Spending::Build() {
    // Goes backwards because erase moves up the sites behind i, which have been seen by then.
    for (size_t i = sites.size(); i-- > 0;) {
        if (sites[i].due > diary.Passed()) continue;
        EntityData& kind = *sites[i].kind;
        const EntityBuildData* pack = ExShop::GetPack(&kind);
        // The site stays until he has the goods to finish it. Unlike in Affords, its price
        // replaces an earlier goal, so of several such sites the one nearest the front decides.
        if (pack && !Items().CanRemoveItems(pack->FinalizePrice)) {
            for (const Item& part : pack->FinalizePrice) needs.Want(part);
            savingFor = pack->FinalizePrice;
            continue;
        }
        // Both kind and pack point to the game's data and not into sites, so they remain valid
        // after the erase.
        sites.erase(sites.begin() + ptrdiff_t(i));
        Do("build", 2, [&] {
            if (pack) Items().RemoveItems(pack->FinalizePrice);
            // A kind with a parent is built where a yard that takes it stands, the last one found.
            // One without a parent starts at the fixed point and is then moved to a free place.
            const EntityData* yardKind = ExShop::GetParent(&kind);
            Vector3 place(8, 0, -13);
            if (yardKind)
                for (EntityYard* yard : Farm().GetEntities<EntityYard>(yardKind))
                    if (yard->Takes(&kind)) place = yard->Position();
            const int before = Farm().CountOf(&kind);
            EntityBuilder* site = EntityBuilder::CreateStatic(kind, place, !yardKind);
            if (site) site->Build();
            EntityBase* built = Farm().GetEntities(&kind).ToVector().back();
            if (!yardKind && built) VCRepositionEntities::MoveToFreePlace(*built);
            return Farm().CountOf(&kind) > before;
        });
    }
}

bool Spending::Buy(EntityData& kind) {
    // Only one site of a kind may be open at a time.
    if (std::ranges::any_of(sites, [&](const Site& site) { return site.kind == &kind; }) ||
        !ExShop::CanBuy(&kind).IsSuccess())
        return false;
    const EntityBuildData* pack = ExShop::GetPack(&kind);
    // He pays no gems. Only the first price is due here, and FinalizePrice follows in Build.
    if (!pack || pack->Item.Id() == Item::GemID() || !Items().CanRemoveItem(pack->Item)) return false;
    return Do("buy " + CategoryOf(kind), 6, [&] {
        sites.push_back({&kind, diary.Passed() + pack->time});
        return Items().RemoveItem(pack->Item);
    });
}

void Spending::Get(EntityData& kind) {
    const CanBuyInfo answer = ExShop::CanBuy(&kind);
    // The answer of Affords isn't needed here: the call is made to note the price as something to
    // save for.
    if (answer.IsSuccess() && !Buy(kind)) Affords({ExShop::Price(&kind)});
    const bool isHomeless = answer.Type == CanBuyResult::FailNeedParent;
    // If the parent is missing he tries to get that instead, and so on up the chain, unless it is
    // already in work.
    if (isHomeless && !kind.GetData<ComponentShopData>()->IsParentInWork()) Get(*ExShop::GetParent(&kind));
}

void Spending::BuyLand(Area& area, bool isForQuest) {
    if (!area.EnabledForOpen()) return;
    if (auto price = area.Price(); price && Affords(*price, isForQuest))
        Do("buy land", 6, [&] { return area.TryUnlock(); });
}

void Spending::Spend() {
    // The goal is found anew each round, so one that has been paid for or is no longer asked for
    // holds nothing back.
    savingFor.clear();
    Build();
    // First comes what his quests ask for, and nothing else that would put it off.
    BuyForQuests();
    OpenPaidLand();
    RepairRuins();
    BuyWhatIsNew();
    EnlargeAttractions();
    DecorateRooms();
    LayRoads();
}

void Spending::BuyForQuests() {
    for (const Ref<QuestLogic>& task : OpenTasks()) {
        if (auto* build = dynamic_cast<QuestLogicBuild*>(task.Get()); build && build->Data) {
            Get(*build->Data);
        } else if (auto* land = dynamic_cast<QuestLogicBuyArea*>(task.Get()); land && land->Target()) {
            BuyLand(*land->Target(), true);
        }
    }
    // These come after what the quests name themselves, which thus has the first claim on the
    // savings.
    for (EntityData* maker : needs.MissingMakers()) Get(*maker);
}

void Spending::OpenPaidLand() {
    // A finish time without a running timer means that the wait is over, and the land needs a
    // second TryUnlock to open.
    for (Area* area : AreaManager::Instance()->Areas())
        if (!area->Unlocked() && area->UnlockFinishTime() > 0 && !area->IsTimerRunning())
            Do("buy land", 2, [&] { return area->TryUnlock(); });
}

void Spending::RepairRuins() {
    std::vector<Ref<EntityBase>> ruins = All<EntityBase>();
    std::erase_if(ruins, [](const EntityBase* entity) { return !NeedsRepair(*entity); });
    // Ruins that a quest names move to the front, so that their price is the first to be paid or
    // saved for.
    std::ranges::stable_partition(ruins, [](const EntityBase* ruin) { return IsAskedToRepair(*ruin); });
    for (const Ref<EntityBase>& ruin : ruins) {
        // An earlier repair may have removed this entity from the farm.
        if (!ruin) continue;
        if (auto* repair = ruin->GetData<ComponentRepairableData>()) Repair(*ruin, *repair);
        else if (auto* old = dynamic_cast<EntityRepairable*>(ruin.Get())) Repair(*old);
    }
}

void Spending::Repair(EntityBase& ruin, ComponentRepairableData& repair) {
    // A repair takes two visits: one pays and starts it, and a later one completes it when its
    // time is over.
    if (repair.IsRepairTimeout()) {
        Do("repair", 2, [&] { return ComponentRepairable::RepairComplete(ruin), repair.IsRepaired(); });
        return;
    }
    const BuildPrice* terms = repair.RepairingData();
    if (!terms || repair.IsRepairing() || terms->StartPrice.empty()) return;
    if (repair.RepairedRequired()->IsUnlocked(false, "", "") && Affords(terms->StartPrice, IsAskedToRepair(ruin)))
        Do("repair", 6, [&] {
            ComponentRepairable::TryRepairStart(ruin, terms->StartPrice, repair);
            return repair.IsRepairing() || repair.IsRepaired();
        });
}

void Spending::Repair(EntityRepairable& ruin) {
    if (ruin.IsRepairing()) {
        // The repair runs through a job queue here, and its drop shows that it can be finished
        // with a tap.
        if (ruin.GetData<ComponentJobQueueData>()->GotDrop()) Do("repair", 2, [&] { return ruin.RepairTap(true); });
    } else if (ruin.Level() <= Level() && ruin.GetUnlockLevel() <= Level() &&
               Affords(ruin.GetPrice(), IsAskedToRepair(ruin))) {
        Do("repair", 6, [&] { return ruin.TryRepair(false); });
    }
}

// Dear before cheap, and then more of what he has. For what he saves for he keeps his coins.
void Spending::BuyWhatIsNew() {
    const double saved = savingFor.empty() ? 0 : CountIn(savingFor, Item::CoinID());
    std::vector<EntityData*> offers;
    for (EntityData* kind : EntityDatabase::Instance())
        if (ExShop::CanBuy(kind).IsSuccess() && !HasEnough(*kind)) offers.push_back(kind);
    // The answer hasB puts a first when only b is owned already. New kinds at 50 and 200 and an
    // owned one at 500 come out as 200, 50, 500.
    std::ranges::stable_sort(offers, [](EntityData* a, EntityData* b) {
        const bool hasA = Farm().CountOf(a) > 0, hasB = Farm().CountOf(b) > 0;
        return hasA != hasB ? hasB : ExShop::Price(a).Count() > ExShop::Price(b).Count();
    });
    // Small things may dip into the savings. With 1000 coins, of which 950 are saved for, one at
    // 90 is bought because it costs less than a tenth, but one at 120 isn't. Coins are read again
    // for each offer, since a purchase lowers them.
    for (EntityData* kind : offers)
        if (Coins() - ExShop::Price(kind).Count() >= saved || ExShop::Price(kind).Count() < 0.1 * Coins()) Buy(*kind);
    // Land must leave him far more: with 200 coins saved for and a price of 500 he needs over 300
    // + 1000 = 1300.
    for (Area* area : AreaManager::Instance()->Areas())
        if (area->EnabledForOpen() && Coins() > 1.5 * saved + 2 * CountIn(*area->Price(), Item::CoinID()))
            BuyLand(*area);
}

void Spending::EnlargeAttractions() {
    // Each attraction gets at most one upgrade a round.
    for (const Ref<EntityAttraction>& attraction : All<EntityAttraction>())
        if (auto* upgrades = attraction->GetData<ComponentUpgradesData>(); upgrades && upgrades->NextUpgrade())
            if (Affords(upgrades->NextUpgrade()->Items))
                Do("enlarge attractions", 4, [&] {
                    return upgrades->TakeUpgrade(upgrades->NextUpgrade(), false) ==
                           ComponentUpgradesData::CanTakeUpgradeResult::Success;
                });
}

void Spending::DecorateRooms() {
    InteriorController& rooms = *InteriorController::Current();
    if (!rooms.Availiable()) return;
    // Only the first unfinished room is worked on, one step a round. If its step can't be paid
    // for, the rooms after it wait too.
    for (const std::string& name : rooms.Rooms()) {
        const RoomData& room = *InteriorData::GetRoom(name);
        if (rooms.IsFinished(room)) continue;
        const std::vector<const BuildStep*> steps = rooms.GetNextSteps(room);
        if (steps.empty() || !Affords(steps[0]->price)) return;
        Do("decorate rooms", 8, [&] {
            Items().RemoveItems(steps[0]->price);
            auto change = [&](const BuildAction& action) {
                rooms.PickVariant(room, action.item, action.buildMode ? room.GetMinorUpgrade(action.item) : "");
            };
            change(steps[0]->majorAction);
            std::ranges::for_each(steps[0]->minorActions, change);
            if (!rooms.RewardCollected(name, rooms.GetFinishedCount(room))) rooms.GiveReward(name, {});
            return true;
        });
        return;
    }
}

void Spending::LayRoads() {
    constexpr double length = 6;
    Path& footpath = *Path::Instance();
    if (!ExShop::CanBuy(footpath.roadEntity).IsSuccess()) return;
    // The insert succeeds once for each area, so none is paved twice. It has to stay last in the
    // condition, or land that is still locked would be marked and then passed over for good.
    for (Area* area : AreaManager::Instance()->Areas()) {
        if (!area->Unlocked() || area->UnlockedByDefault || area->Mode != Area::AreaMode::Normal ||
            !paved.insert(area).second)
            continue;
        Do("lay roads", 8, [&] {
            const size_t before = footpath.Points().size();
            // The position less half the size gives the corner. From there the steps run from 0.5
            // to 5.5, which makes six points along one edge.
            const Vector3 corner = area->GetObject().Position() - area->Size * 0.5f;
            for (float step = 0.5f; step < length; ++step) footpath.TryCreatePoint(corner + Vector3(step, 0, 0.5f));
            footpath.ConfirmChanges(false);
            return footpath.Points().size() > before;
        });
    }
}

void Spending::MakeRoom() {
    auto isAskedFor = [](const ItemStorage& storage) {
        return std::ranges::any_of(OpenTasks(), [&](const QuestLogic* task) {
            auto* extend = dynamic_cast<const QuestLogicExtendStorage*>(task);
            return extend && extend->StorageTag == storage.StorageName();
        });
    };
    for (ItemStorage* storage : Items().Storages()) {
        if (!storage->Size().CanUpgrade()) continue;
        // With a capacity of 100 he enlarges at 20 free places or fewer, and at any number if a
        // quest names the storage.
        if (storage->Room() > 0.2 * storage->MaxCapacity() && !isAskedFor(*storage)) continue;
        // As this runs after Spend, the upgrade is saved for only if nothing else has claimed the
        // savings.
        if (!Do("enlarge storages", 4, [&] { return storage->TryUpgrade(); }) && savingFor.empty())
            savingFor = storage->UpgradePrice();
    }
}

}
