/*
 * Assigns each item kind to one storage and keeps the player's stacks there, so a look-up finds
 * the storage first and then the stack. Additions and removals are rounded and checked, then go
 * through Change, which alters the stack and raises the events; those for showing go out at once
 * or wait in the innermost open bracket. The brackets are shared by all instances, and what they
 * collect is shown through the current player's items. Loading restores stacks directly, without
 * Change, after BeforeDeserialize has set the storage levels.
 */
#include "state/items/PlayerItems.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "state/items/ItemDatabase.h"

FIELDS(PlayerItems, storages, startItems)

namespace {

// The number lets a timeout find its own bracket after others were opened or closed, when a
// position in the vector would no longer hold.
struct Bracket {
    uint64_t number;
    PlayerItems::EffectStack changes;
    RoutineHandle timeout;
};
std::vector<Bracket> brackets;

Routine CloseForgottenBracket(uint64_t number) {
    constexpr double patienceSeconds = 3;
    co_await Seconds(patienceSeconds);
    // The search can rely on a hit: EffectDelayEnd stops this routine when it takes the bracket
    // away. The changes are moved out and the bracket erased before anything is shown, since
    // listeners may open or close brackets themselves.
    auto forgotten = std::ranges::find(brackets, number, &Bracket::number);
    PlayerItems::EffectStack changes = std::move(forgotten->changes);
    brackets.erase(forgotten);
    PlayerItems::EffectDelayExecute(std::move(changes));
}

Routine ExecuteLater(PlayerItems::EffectStack changes, float seconds) {
    co_await Seconds(seconds);
    PlayerItems::EffectDelayExecute(std::move(changes));
}

// Halves go to the even neighbour in the default rounding mode: 2.5 becomes 2, and 3.5 becomes 4.
double Whole(double count) { return std::nearbyint(count); }

// Clones, since the list may hold the very stacks that are about to change.
ItemList Counted(const ItemList& items) {
    ItemList counted;
    for (const Item& item : items)
        if (item.Count() > 0) counted.emplace_back(item.Id(), item.Count());
    return counted;
}

}

void PlayerItems::OnWake() {
    std::erase_if(storages, [](const Owned<Storage>& storage) { return !storage; });
    // The look-ups fall back on storages.front(), so there must be at least one storage.
    if (storages.empty()) storages.emplace_back(Make<Storage>())->SetUnlimited(true);
    for (Storage* storage : storages) storage->owner = this;
    for (const ItemData* kind : ItemDatabase::Instance()) {
        // The first storage that claims a kind gets it, and a kind that none claims goes to the
        // first storage. So each kind has exactly one keeper, and the order of the storages
        // matters.
        auto keeper = std::ranges::find_if(storages, [&](Storage* storage) { return storage->Claims(*kind); });
        (keeper == storages.end() ? storages.front() : *keeper)->filteredItems.insert(kind->id);
    }
}

// Look-ups

PlayerItems::Storage& PlayerItems::GetStorage(int id) const {
    for (Storage* storage : storages)
        if (storage->filteredItems.contains(id)) return *storage;
    return *storages.front();
}

PlayerItems::Storage& PlayerItems::GetStorage(std::string_view name) const {
    Storage* storage = FindStorage(name);
    return storage ? *storage : *storages.front();
}

PlayerItems::Storage* PlayerItems::FindStorage(std::string_view name) const {
    auto found = std::ranges::find(storages, name, &Storage::StorageName);
    return found == storages.end() ? nullptr : found->Get();
}

// Truncate counts as tight too, even when a part would fit. With room for 10, a count of 10 gives
// null and 11 gives the storage.
PlayerItems::Storage* PlayerItems::GetStorageTight(int id, double count, ProcessMethod method) const {
    Storage& storage = GetStorage(id);
    return method != ProcessMethod::NoCheck && Whole(count) > storage.Room() ? &storage : nullptr;
}

PlayerItems::Storage* PlayerItems::GetStorageTight(const ItemList& items, ProcessMethod method) const {
    if (method == ProcessMethod::NoCheck) return nullptr;
    // Shares are summed for each storage, because entries that fit one by one may not fit
    // together: 6 and 5 are too much for a room of 10. Each count is rounded by itself, as it will
    // be when it is added.
    for (Storage* storage : storages) {
        double share = 0;
        for (const Item& item : items)
            if (item.Count() > 0 && storage->filteredItems.contains(item.Id())) share += Whole(item.Count());
        if (share > storage->Room()) return storage;
    }
    return nullptr;
}

// Unlike Held, this creates no stack; a kind that was never held gives an empty Item.
Item PlayerItems::GetItem(int id) const {
    const auto& stacks = GetStorage(id).stacks;
    auto found = stacks.find(id);
    return found == stacks.end() ? Item() : found->second;
}

ItemList PlayerItems::GetItems(const std::function<bool(const Item&)>& predicate) const {
    ItemList passed;
    for (Storage* storage : storages)
        std::ranges::copy_if(std::views::values(storage->stacks), std::back_inserter(passed), predicate);
    return passed;
}

Item PlayerItems::Held(int id) {
    Item& stack = GetStorage(id).stacks[id];
    // A new map entry is still none, so it becomes a real stack with a count of 0 that callers can
    // write to.
    if (!stack) stack = Item(id, 0);
    return stack;
}

// A section takes part just by implementing IItemRequester; there is no registration.
int PlayerItems::GetItemRequested(int id) const {
    int requested = 0;
    for (PlayerStoredBase* section : GetPlayer()->Sections())
        if (auto* requester = dynamic_cast<IItemRequester*>(section)) requested += requester->GetItemRequested(id);
    return requested;
}

ItemList PlayerItems::NotEnought(const ItemList& items) const {
    ItemList missing;
    for (auto item = items.begin(); item != items.end(); ++item) {
        // Earlier entries of the same kind use up the stack first. With 5 held, a list of 3 and 4
        // finds 2 left for the second entry and reports 2 missing. If the earlier ones took more
        // than there is, the remainder counts as 0, so that their lack isn't reported twice.
        double left = ItemCount(item->Id());
        for (const Item& earlier : std::ranges::subrange(items.begin(), item))
            if (earlier == *item && earlier.Count() > 0) left -= earlier.Count();
        if (double lack = item->Count() - std::max(left, 0.0); lack > 0) missing.emplace_back(item->Id(), lack);
    }
    return missing;
}

bool PlayerItems::EnsureRoom(const ItemList& items) const {
    Storage* tight = GetStorageTight(items, ProcessMethod::Reject);
    if (tight) Storage::OnUpgradeRequested(*tight);
    return !tight;
}

ItemList& PlayerItems::AddItemsToListWithoutDuplicates(const Item& item, ItemList& destination) {
    if (!item) return destination;
    // A new kind is cloned because later additions write into the destination's stack and would
    // otherwise change the source's as well.
    if (auto same = std::ranges::find(destination, item); same == destination.end())
        destination.push_back(item.Clone());
    else same->SetCount(same->Count() + item.Count());
    return destination;
}

ItemList& PlayerItems::AddItemsToListWithoutDuplicates(const ItemList& items, ItemList& destination) {
    for (const Item& item : items) AddItemsToListWithoutDuplicates(item, destination);
    return destination;
}

// Changes

bool PlayerItems::AddItem(int id, double count, SceneObject* source, ProcessMethod method, DisplayType display) {
    if (!ItemDatabase::Instance()[id]) return Log::Error(Format("Item with ID {0} is out of bounds", id)), false;
    count = Whole(count);
    // Infinity and NaN are refused here, before they could reach a stack, where no later change
    // would get rid of them.
    if (count < 0 || !std::isfinite(count))
        return Log::Error(Format("Can't add {0} of the item with ID {1}", count, id)), false;
    if (count == 0) return true;

    // With Truncate and a room of 4.7, a count of 10 is cut to 4 and the answer is still true. It
    // is false when not even one fits.
    if (Storage* tight = GetStorageTight(id, count, method)) {
        count = std::floor(tight->Room());
        if (method == ProcessMethod::Reject || count == 0) return false;
    }
    Change(id, count, source, display);
    return true;
}

bool PlayerItems::AddItem(const Item& item, SceneObject* source, ProcessMethod method, DisplayType display) {
    return item && AddItem(item.Id(), item.Count(), source, method, display);
}

bool PlayerItems::AddItems(const ItemList& items, SceneObject* source, ProcessMethod method, DisplayType display) {
    // Truncate doesn't cut a list: one that doesn't fit as a whole is refused, as with Reject.
    if (!CanAddItems(items, method)) return false;
    // What listeners put in meanwhile must not push the rest out, nor one that fails.
    for (const Item& item : Counted(items))
        Guarded(this, [&] { AddItem(item, source, ProcessMethod::NoCheck, display); });
    return true;
}

bool PlayerItems::RemoveItem(int id, double count, SceneObject* source, DisplayType display) {
    count = Whole(count);
    // Nothing to take counts as done, and no event is raised.
    if (count <= 0) return true;
    if (!CanRemoveItem(id, count)) return false;
    Change(id, -count, source, display);
    return true;
}

bool PlayerItems::RemoveItem(const Item& item, SceneObject* source, DisplayType display) {
    return item && RemoveItem(item.Id(), item.Count(), source, display);
}

bool PlayerItems::RemoveItems(const ItemList& items, SceneObject* source, DisplayType display) {
    if (!CanRemoveItems(items)) return false;
    // The check compares unrounded counts, while the removal takes rounded ones. With 3 held, two
    // entries of 1.5 pass, and each rounds to 2: the first takes 2, and the second is held to the
    // 1 that is left. The limit also covers what listeners take in between.
    for (const Item& item : Counted(items))
        if (double taken = std::min(Whole(item.Count()), ItemCount(item.Id())); taken > 0)
            Change(item.Id(), -taken, source, display);
    return true;
}

// Callers have checked the kind, the room and the amount; nothing is checked here. The stack
// changes before the first event, so listeners already see the new count.
void PlayerItems::Change(int id, double difference, SceneObject* source, DisplayType display) {
    Item stack = Held(id);
    stack.SetCount(stack.Count() + difference);
    // A loss doesn't mark the kind as shown. The mark is set before the events, so a listener that
    // adds more of the same kind doesn't get the first-gain flag again.
    OnItemUpdateStack change{id, difference, source, display, difference > 0 && shownKinds.insert(id).second};

    OnGlobalItemsUpdate(id, difference, source);
    ItemsUpdatedEvent(id, difference);
    ItemsUpdatedEventGlobal(*GetPlayer(), id, difference);
    if (brackets.empty()) Show(change);
    else brackets.back().changes.push_back(change);
}

void PlayerItems::Show(const OnItemUpdateStack& change) {
    const auto& [id, count, source, display, isFirst] = change;
    ItemUpdatedEventEnd(id, count, source, display, isFirst);
    ItemUpdatedEventEndGlobal(*GetPlayer(), id, count, source, display, isFirst);
}

void PlayerItems::EffectDelayBegin() {
    // Numbers aren't reused, so a timeout can't hit a later bracket.
    static uint64_t opened = 0;
    Bracket& bracket = brackets.emplace_back(++opened);
    // The timeout runs on the current player's items; without them, the bracket stays open until
    // EffectDelayEnd.
    if (PlayerItems* host = Current()) bracket.timeout = host->StartRoutine(CloseForgottenBracket(opened));
}

PlayerItems::EffectStack PlayerItems::EffectDelayEnd() {
    if (brackets.empty()) return {};
    // Nothing passes to an outer bracket. The caller receives the changes and has to hand them to
    // EffectDelayExecute for them to be shown.
    Bracket innermost = std::move(brackets.back());
    brackets.pop_back();
    innermost.timeout.Stop();
    return std::move(innermost.changes);
}

void PlayerItems::EffectDelayExecute(EffectStack stack, float seconds) {
    // Looked up at the moment of showing, which may come after a delay; with no current items the
    // changes are dropped.
    PlayerItems* items = Current();
    if (!items) return;
    if (seconds > 0) items->StartRoutine(ExecuteLater(std::move(stack), seconds));
    else
        for (const OnItemUpdateStack& change : stack) items->Show(change);
}

// The saved form

JsonObject PlayerItems::Serialize() {
    JsonArray saved, shown;
    for (Storage* storage : storages) {
        JsonArray stacks;
        for (const auto& [id, stack] : storage->stacks)
            if (stack.Count() != 0) stacks.Add(stack.Serialize());
        // Any storage would do for these, since Restore goes by the kind and not by the storage
        // under which a stack was saved.
        if (storage == storages.front())
            for (const Item& stack : unknownItems) stacks.Add(stack.Serialize());
        // The level comes from the default size, not from one that SetSize has put in force.
        saved.Add(JsonObject{{"n", storage->StorageName()}, {"l", storage->DefaultSize().Level()}, {"i", stacks}});
    }
    for (const auto& [name, level] : unknownStorageLevels) saved.Add(JsonObject{{"n", name}, {"l", level}});
    for (int id : shownKinds) shown.Add(id);
    return {{"s", saved}, {"f", shown}};
}

// The levels now: boosters ask for them right after this.
void PlayerItems::BeforeDeserialize(const JsonObject& json) {
    shownKinds.clear();
    unknownItems.clear();
    unknownStorageLevels.clear();
    // All of them first, so that a storage the profile doesn't mention doesn't keep the level of
    // the profile before.
    for (Storage* storage : storages) storage->Reset(0);
    for (const JsonValue& value : json.GetArray("s")) {
        JsonObject saved = value.AsObject();
        const int level = UpgradeableValue::SavedLevel(saved);
        if (Storage* storage = FindStorage(saved.Get("n", ""))) storage->Reset(level);
        else unknownStorageLevels[saved.Get("n", "")] = level;
    }
}

void PlayerItems::Deserialize(const JsonObject& json) {
    // Without saved data the player gets the start items. They are marked as shown, so gaining
    // more of them later isn't announced as a first time.
    if (!json)
        for (const Item& item : ItemLight::AsItems(startItems)) {
            Restore(item);
            shownKinds.insert(item.Id());
        }
    for (const JsonValue& saved : json.GetArray("s"))
        for (const JsonValue& stack : saved["i"].AsArray()) Restore(Item(stack.AsObject()));
    for (const JsonValue& id : json.GetArray("f")) shownKinds.insert(id.As<int>().value_or(Item::NoKind));
}

// Into the storage that keeps its kind today.
void PlayerItems::Restore(const Item& item) {
    // Counts are added up, so a kind saved in two places, with 3 and 4, ends with 7. Room isn't
    // checked: what was owned stays, even if the storage is smaller now.
    if (item.Data()) Held(item.Id()).SetCount(ItemCount(item.Id()) + item.Count());
    else if (item.Id() != Item::NoKind) unknownItems.push_back(item);
}
