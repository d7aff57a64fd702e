/*
 * Runs the tree on three components: a queue that times the decorations, a map object that reports
 * taps, and upgrades that give the level. UseDecoration pays with the decoration itself and adds a
 * job; once the queue has a drop, CollectRewards opens the presents in order, each through a
 * short-lived order that yields its items. A new level is paid in items first, then the queue slot
 * is bought. Events announce the stages to whoever shows them.
 */
#include "seasonal/tree/EntityChristmasTree.h"

#include "core/language/Language.h"
#include "economy/pricing/GamePricing.h"
#include "economy/pricing/Payment.h"
#include "economy/production/ComponentJobQueueData.h"
#include "economy/upgrades/ComponentUpgradesData.h"
#include "economy/upgrades/UpgradeRecipeIncome.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "quests/orders/QuestHelper.h"
#include "quests/orders/TaskDatabase.h"
#include "quests/orders/Tasks.h"
#include "state/entities/EntityData.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"
#include "ui_widgets/dialogs/UIDialog.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(EntityChristmasTree::PresentJob, PresentType, JobLength, Generator)
FIELDS(EntityChristmasTree, Presents)

void EntityChristmasTree::Init() {
    jobs = GetData<ComponentJobQueueData>();
    map = GetData<ComponentMapObjectData>();
    upgrades = GetData<ComponentUpgradesData>();
    // Checked at the start, since the other methods use all three without a null check.
    if (!jobs || !map || !upgrades)
        throw std::runtime_error(Format("The tree {0} needs a map component, a queue and upgrades", Name()));
    Base::Init();
    map->SetDraggable(!IsDefault());
    // The cast picks the overload that takes the tap's flag.
    map->OnSelectFirst.Add<static_cast<bool (Self::*)(bool)>(&Self::CollectRewards)>(this);
    jobs->OnProduceFinish.Add<&Self::TellRewardReady>(this);
    jobs->OnProduceBegin.Add<&Self::TellProduceBegin>(this);
}

void EntityChristmasTree::OnViewEnable() {
    Base::OnViewEnable();
    // A present may have become ready while there was no view to hear of it, so it is announced
    // again.
    if (RewardReady()) OnRewardReady();
}

Vector3 EntityChristmasTree::GetTargetPosition() const { return map->RandomBorderPosition(true, 0.5f); }

std::vector<PushNotifications::Message> EntityChristmasTree::PushMessage() {
    if (!jobs->GotJob() || jobs->Timer() <= 0) return {};
    return {{.Key = "ChristmanTree", .TimeLeft = jobs->Timer(), .MessageTag = "NOTIF_PRESENT"}};
}

// Decorations

bool EntityChristmasTree::RewardReady() const { return jobs->GotDrop(); }

// The queue itself would take one job more.
bool EntityChristmasTree::GotAvailiableSlot() const {
    // An idle queue takes a job whatever its number of slots.
    return !jobs->GotJob() || std::ssize(jobs->GetJobs()) < jobs->GetQueueSlots();
}

const EntityChristmasTree::PresentJob* EntityChristmasTree::FindJob(int itemId) const {
    const auto found = std::ranges::find(Presents.rbegin(), Presents.rend(), itemId, &PresentJob::PresentType);
    return found == Presents.rend() ? nullptr : &*found;
}

void EntityChristmasTree::UseDecoration(int itemId) {
    const PresentJob* job = GotAvailiableSlot() ? FindJob(itemId) : nullptr;
    if (!job) return;
    // The job is added in the payment's callback, not before. `job` points into Presents, so that
    // list must not change until then.
    auto hang = [this, job] {
        jobs->AddJob(job->JobLength, job->PresentType, 1);
        OnDecorationUsed(*job);
    };
    Payment::Pay(Item(job->PresentType, 1), {this, hang}, {}, ViewGameObject());
}

// Presents

// Those that don't fit are asked about by the storage itself; the tree's window isn't to open over that.
bool EntityChristmasTree::CollectRewards(bool isOwn) {
    if (!isOwn || !RewardReady()) return false;
    CollectRewards();
    return true;
}

bool EntityChristmasTree::CollectRewards() {
    if (!RewardReady()) return false;
    const EntityDrops drops = jobs->GetDrop();
    ItemList waiting;
    // Copied, because the queue's own drop is replaced or cleared below.
    for (const EntityDrop* drop : drops) waiting.push_back(*drop);
    // isFirst stays true until a present has really been opened; discarded ones don't count. If
    // the second of three finds no room, the first is gone and the other two are put back.
    for (bool isFirst = true; !waiting.empty(); waiting.erase(waiting.begin())) {
        const Opened result = Open(waiting.front(), isFirst);
        if (result == Opened::NoRoom) {
            jobs->SetDrop(waiting);
            return false;
        }
        if (result == Opened::Yes) isFirst = false;
    }
    jobs->ClearDrop();
    return true;
}

EntityChristmasTree::Opened EntityChristmasTree::Open(const Item& present, bool isFirst) {
    const PresentJob* job = FindJob(present.Id());
    if (!job) {
        Log::Error(Format("Can't find Present Info for item {0}", present.Data()->Name()));
        // The caller drops it like an opened one, so an entry without a job can't block those
        // behind it.
        return Opened::Discarded;
    }
    TaskData* generator = TaskDatabase::Instance()[job->Generator];
    if (!generator) {
        Log::Error(Format("Task with id {0} does not exists", job->Generator));
        return Opened::Discarded;
    }

    Tasks& orders = *Tasks::Get(GetPlayer());
    PlayerItems& storages = *PlayerItems::Get(GetPlayer());
    // The order serves only to get the items, and is cancelled or completed before this method
    // returns.
    const SharedOrder order = orders.AddQuest(generator);
    const ItemList items = QuestHelper::ToItems(order->Tasks);
    if (!storages.CanAddItems(items, ProcessMethod::Reject)) {
        // A rejected one would be used up, and one that can't be skipped would stay active for good.
        orders.QuestCancel(order);
        // The player is asked about storage only when this round has opened nothing yet; after
        // that, the rest just stays.
        if (isFirst) storages.StorageRequestUpgrade(items);
        return Opened::NoRoom;
    }
    orders.QuestComplete(order);
    const int index = RewardIndex(order->OwnerID);
    // Raised before the items are added, so a listener can hold back their effects until
    // OnRewardCollected.
    OnBeforeRewardCollected(items, index);
    // Room for them was checked above.
    storages.AddItems(items, ViewGameObject(), ProcessMethod::NoCheck);
    OnRewardCollected(items, index);
    return Opened::Yes;
}

int EntityChristmasTree::RewardIndex(int generator) const {
    const auto found = std::ranges::find(Presents.rbegin(), Presents.rend(), generator, &PresentJob::Generator);
    // Turns the reverse position into a forward index: with four entries and a match at index 2,
    // the distance to rend() is 3 and the result 2. An unknown generator counts as the first kind.
    return found == Presents.rend() ? 0 : int(Presents.rend() - found) - 1;
}

// Levels

bool EntityChristmasTree::IsUpgradePossible() const { return upgrades->NextUpgrade(); }

int EntityChristmasTree::GetCurrentLevel() const {
    const UpgradeData* last = nullptr;
    // The taken upgrade that stands last in the list decides, not the one with the highest
    // multiplier. With none taken, or one of another class, the level is 1.
    for (int i = 0; i < upgrades->UpgradeCount(); ++i)
        if (upgrades->IsUpgradeTaken(i)) last = upgrades->GetUpgrade(i)->Upgrade;
    const auto* income = dynamic_cast<const UpgradeRecipeIncome*>(last);
    return income ? TruncateTo(income->Multiplier) : 1;
}

void EntityChristmasTree::Upgrade(bool forced) {
    if (!IsUpgradePossible()) return;
    // Skips the dialog and the price in items, though SlotPurchase is still called.
    if (forced) return TakeNextLevel();
    // With what the place costs, which is paid apart.
    ItemList price = Item::Clones(upgrades->NextUpgrade()->Items);
    if (const int gems = NextSlotPrice(); gems > 0) price.emplace_back(Item::GemID(), gems);
    UIDialog::Show(Language::Get(GetEntityData().Name()),
                   {UIDialog::AddItemsListBuy(Language::Get("tree_upgrade"), price),
                    UIDialog::AddButtonDefault(Language::Get("upgrade"), {this, [this] { BuyNextLevel(); }})});
}

// Slots are priced by number, so with 2 slots the price of number 3 is asked for. A negative price
// counts as 0.
int EntityChristmasTree::NextSlotPrice() const { return std::max(jobs->SlotPrice(jobs->GetQueueSlots() + 1), 0); }

// What is missing of the price may be bought for gems too, and the slot is paid last.
bool EntityChristmasTree::CanPaySlotBeside(const ItemList& price) const {
    ItemList shortage = PlayerItems::Current()->NotEnought(price), gems = price;
    std::erase_if(shortage, [](const Item& item) { return item.Data() && item.Data()->Settings().IsCurrency; });
    // For a slot of 20 gems and missing goods worth 15, an entry of 35 gems joins the price.
    // Missing currency was taken out before, so it isn't converted.
    gems.emplace_back(Item::GemID(), NextSlotPrice() + (shortage.empty() ? 0 : GamePricing::ItemPrice(shortage)));
    return std::ranges::count(PlayerItems::Current()->NotEnought(gems), Item::GemID(), &Item::Id) == 0;
}

void EntityChristmasTree::BuyNextLevel() {
    // Asked again, since the last level may have been taken while the dialog was open.
    if (!IsUpgradePossible()) return;
    const ItemList& price = upgrades->NextUpgrade()->Items;
    // Comes before the payment, so the items aren't spent when the gems for the slot are lacking.
    if (!CanPaySlotBeside(price)) return Payment::ShowBank(Item::GemID());
    Payment::Pay(price, {this, [this] { TakeNextLevel(); }}, {}, ViewGameObject());
}

void EntityChristmasTree::TakeNextLevel() {
    jobs->SlotPurchase();
    upgrades->TakeUpgrade(upgrades->NextUpgrade(), true);
    // Raised last, so listeners find the new slot and level in place.
    OnLevelUp(GetCurrentLevel());
}
