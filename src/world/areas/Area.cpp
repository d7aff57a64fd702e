/*
 * Keeps a map rectangle locked or open, runs the wait between payment and opening, and reports
 * both. TryUnlock asks for the payment; OnPaid then opens the area or starts its timer, and after
 * the wait another TryUnlock opens it. SetUnlocked records a change, and ApplyUnlockStatus derives
 * from it the clickability, the manager's list and the events. Neighbours are refreshed along with
 * it, because whether they can be opened depends on this area. During a batch both steps wait, and
 * only the collected areas are refreshed at its end.
 */
#include "world/areas/Area.h"

#include "core/collections/ExList.h"
#include "core/geometry/ExCollider.h"
#include "core/time/Clocks.h"
#include "economy/pricing/GamePricing.h"
#include "economy/pricing/Payment.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "presentation/effects/Effects.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"
#include "world/areas/AreaManager.h"
#include "world/map/Map.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(Area, index, Size, Mode, EnabledForClick, UnlockedByDefault, Level, OwnerIndex, Neighbours, OwnedEntities,
       nodesSerialized)

void Area::Install() {
    // The event is static, so this one listener serves all areas and gets the area as its
    // argument.
    OnGlobalUnlocked.AddOnce<&Area::VoteForOwnedEntities>();
    Player::OnLoaded.AddOnce<&Area::ApplyAllStatuses>();
}

AreaManager* Area::GetAreaManager() { return AreaManager::Instance(); }

int Area::Index() {
    // Without a manager the index stays -1, and a later call tries again.
    if (index == -1 && GetAreaManager()) index = AreaManager::GetFreeID();
    return index;
}

// Its place

void Area::SetZoneBorder(const Bounds& box) {
    SetCenter(box.center);
    Size = box.size;
}

bool Area::IsInside(Vector3 point) const { return ExCollider::IsInside(point, ZoneBorder()); }
// A partial overlap is enough. The box loses 0.025 on each side, so beside an area that ends at x
// = 10, a box from 10 to 12 becomes 10.025 to 11.975 and stays out.
bool Area::IsInside(const Bounds& box) const { return ZoneBorder().Intersects({box.center, box.size - 0.05f}); }

const std::vector<Node*>& Area::Nodes() {
    Map* map = Map::Instance();
    // The pointers are looked up once and kept; as long as none is found, each call tries again.
    if (!nodes.empty() || !map) return nodes;
    if (nodesSerialized.empty()) {
        for (Node* node : map->GetNodesInArea(ZoneBorder())) nodesSerialized.push_back(node->NodeInGridIndex());
        std::ranges::sort(nodesSerialized);
    }
    for (int inGrid : nodesSerialized)
        if (Node* node = map->NodeAt(inGrid)) nodes.push_back(node);
    return nodes;
}

void Area::Init() { AreaManager::AreaSet(Nodes(), index); }

// An entity that two areas list belongs to the one that registered last.
void Area::RegisterEntities() {
    if (OwnedEntities)
        for (EntityID id : *OwnedEntities | std::views::reverse) entity2area[id] = this;
}

Area* Area::GetDefaultArea(EntityID entityId) {
    auto found = entity2area.find(entityId);
    return found == entity2area.end() ? nullptr : found->second.Get();
}

void Area::VoteForOwnedEntities(Area& area, bool open) {
    PlayerEntities* entities = PlayerEntities::Active();
    if (!entities || !area.OwnedEntities) return;
    for (EntityID id : *area.OwnedEntities) {
        EntityBase* entity = entities->GetEntityByID(id);
        auto* onMap = entity ? entity->GetData<ComponentMapObjectData>() : nullptr;
        if (!onMap) continue;
        // A profile from before the areas may have carried it home.
        if (area.ownsByPlace && !open && !area.IsInside(entity->Position())) continue;
        // An opening reaches listed entities outside the area too, so one that was blocked before
        // isn't left blocked.
        onMap->IsClickableSet(&area, open, 1);
        // This holds for a Frozen area whether it is open or locked.
        if (area.Mode == AreaMode::Frozen) onMap->SetDraggable(false);
    }
}

// Its state

void Area::SetUnlocked(bool value) {
    // At first there is no value, which differs from false as well, so the first call goes through
    // even when it locks.
    if (std::exchange(unlocked, value) == value) return;
    if (validateUnlockList) {
        ExList::AddOnce(*validateUnlockList, this);
        return;
    }
    ApplyUnlockStatus();
    // Their clickability depends on this area: a locked neighbour may now be within reach, or no
    // longer.
    for (Area* neighbour : Neighbours)
        if (neighbour) neighbour->ApplyUnlockStatus();
}

void Area::UnlockingBegin() {
    // A second Begin keeps what is collected. Nothing counts the nesting, so the first End
    // finishes the batch.
    if (!validateUnlockList) validateUnlockList.emplace();
}

void Area::UnlockingEnd() {
    // The list is taken out first, so a change made by a listener during the loop applies at once
    // and doesn't alter the list being walked.
    if (auto batch = std::exchange(validateUnlockList, std::nullopt))
        for (Area* area : *batch)
            if (area) area->ApplyUnlockStatus();
}

void Area::ApplyAllStatuses() {
    if (AreaManager* manager = GetAreaManager())
        for (Area* area : manager->Areas()) area->ApplyUnlockStatus();
}

void Area::ApplyUnlockStatus() {
    const bool open = Unlocked();
    // A locked area that isn't EnabledForClick still becomes clickable when it can be opened, and
    // stops being so once it is paid for.
    isClickable = (!open && EnabledForClick) || EnabledForOpen();
    // This also runs without a change, so adding must not duplicate and erasing must bear an
    // absent area.
    if (AreaManager* manager = GetAreaManager(); manager && Mode == AreaMode::Normal) {
        if (open) ExList::AddOnce(manager->AreasUnlocked, this);
        else std::erase(manager->AreasUnlocked, this);
    }
    OnUnlocked(open);
    OnGlobalUnlocked(*this, open);
}

bool Area::EnabledForOpen() const {
    auto isOpen = [](const Area* area) { return area && area->Unlocked(); };
    const Player* player = Player::Current();
    return !Unlocked() && std::ranges::any_of(Neighbours, isOpen) && player && player->Level() >= Level &&
           unlockFinishTime == 0;
}

bool Area::HaveError() const {
    AreaInfoController* controller = AreaManager::Controller();
    return controller && controller->GetAreaUnlockable(*this);
}

void Area::BeforeDeserialize() {
    SetUnlockFinishTime(0);
    SetUnlocked(UnlockedByDefault);
}

void Area::Deserialize() {
    SetUnlockFinishTime(0);
    SetUnlocked(true);
}

// Its timer

bool Area::IsTimerRunning() const { return unlockFinishTime > 0 && Clocks::Time() < unlockFinishTime; }

// An older save doesn't tell for how long it was to run.
static int64_t Bounded(int64_t finishTime, int length) {
    return length > 0 ? Clocks::Bounded(finishTime, length) : finishTime;
}

void Area::SetUnlockFinishTime(int64_t value) {
    unlockFinishTime = Bounded(value, unlockTimeCashed);
    // Stops the old countdown so that two never run side by side. Nothing reports an end here: for
    // 0 or a past time it returns silently, and whoever cuts a timer short calls EndTimerEarly.
    StopAllRoutines();
    if (!IsTimerRunning()) return;
    OnTimerBegin(*this);
    OnTimerStatus(true);
    StartRoutine(Timer());
}

Routine Area::Timer() {
    co_await NextFrame();
    // It looks once a second, so the end may be noticed about a second late.
    for (; IsTimerRunning(); co_await Seconds(1)) unlockFinishTime = Bounded(unlockFinishTime, unlockTimeCashed);
    EndTimer();
}

// Only reports. The area stays locked with a finish time above 0, which TryUnlock takes as ready
// to open.
void Area::EndTimer() {
    OnTimerStatus(false);
    OnTimerEnd(*this);
}

void Area::EndTimerEarly() {
    AreaManager::ShowHighlight(nullptr);
    // Otherwise the countdown could report the same end a second time.
    StopAllRoutines();
    EndTimer();
}

void Area::SpeedUp() {
    if (!IsTimerRunning() || !Player::IsAtHome()) return;
    // The 64-bit difference is clipped before the cast, which could not hold a larger one.
    const int remaining = int(std::min<int64_t>(unlockFinishTime - Clocks::Time(), INT_MAX));
    const Item cost(Item::GemID(), GamePricing::SpeedUpPrice(remaining));
    AreaManager* manager = GetAreaManager();
    if (!PlayerItems::Current()->RemoveItem(cost, manager ? &manager->GetObject() : nullptr))
        return Payment::ShowBank(cost.Id());
    // A finish time of now counts as over, yet stays above 0, so the area remains paid for.
    SetUnlockFinishTime(Clocks::Time());
    EndTimerEarly();
}

int64_t Area::SpeedUpTapTap() {
    if (!IsTimerRunning() || !Player::IsAtHome()) return unlockFinishTime;
    // The finish never falls before now: with 20 seconds left and a tap worth 30 it becomes now,
    // and the next line ends the timer.
    SetUnlockFinishTime(std::max(Clocks::Time(), unlockFinishTime - GamePricing::TapSpeedUpTime(UnlockTime())));
    if (!IsTimerRunning()) EndTimerEarly();
    return unlockFinishTime;
}

// Buying it

std::optional<ItemList> Area::Price() const {
    AreaInfoController* controller = AreaManager::Controller();
    return controller ? controller->GetAreaPrice(*this, {}) : std::nullopt;
}

std::optional<ItemList> Area::Reward() const {
    AreaInfoController* controller = AreaManager::Controller();
    return controller ? controller->GetAreaReward(*this, {}) : std::nullopt;
}

// Without a controller this gives -1, which OnPaid treats like any time below 1: no wait.
int Area::UnlockTime() const {
    AreaInfoController* controller = AreaManager::Controller();
    return controller ? controller->GetAreaUnlockTime(*this, -1) : -1;
}

// For 3 pieces worth 10 each and 2 worth 5 each this gives 40. No price counts as 0, and items
// without data are skipped.
double Area::BasicPrice() const {
    double worth = 0;
    for (const Item& item : Price().value_or(ItemList()))
        if (const ItemData* kind = item.Data()) worth += kind->BasicPrice * item.Count();
    return worth;
}

bool Area::TryUnlock() {
    if (Unlocked() || IsTimerRunning() || !Player::IsAtHome()) return false;
    // Above 0 with no timer running means paid and waited out, so nothing more is charged.
    if (unlockFinishTime > 0) {
        Open();
    } else if (auto cost = Price()) {
        // The true returned below only says that the payment was asked for; OnPaid runs when it
        // goes through.
        Payment::Pay(*cost, {this, [this] { OnPaid(); }}, {}, &GetObject());
    } else {
        Log::Error("The area has no price: its manager needs a CustomController", this);
        return false;
    }
    return true;
}

void Area::OnPaid() {
    const int seconds = UnlockTime();
    if (seconds < 1) return Open();
    // The length comes before the finish time, because SetUnlockFinishTime bounds the time by it.
    unlockTimeCashed = seconds;
    SetUnlockFinishTime(Clocks::Time() + seconds);
}

void Area::Open() {
    // Cleared before the unlocking, so listeners to that find no wait left over.
    SetUnlockFinishTime(0);
    SetUnlocked(true);
    if (auto gifts = Reward()) PlayerItems::Current()->AddItems(*gifts, &GetObject(), ProcessMethod::NoCheck);
    OnZoneUnlock(*this);
    AreaManager::ShowHighlight(nullptr);
    Effects::Play(Center(), "Puff");
}
