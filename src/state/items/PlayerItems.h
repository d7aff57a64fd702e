#pragma once

#include "state/items/DisplayType.h"
#include "state/items/ItemLight.h"
#include "state/items/ItemStorage.h"
#include "state/items/ProcessMethod.h"
#include "state/player/PlayerStored.h"

// What a player owns, in storages. Counts that come and go are rounded to whole ones; in lists, entries that are
// none or have no count above 0 are passed over. A source is the object from which a change is shown.
class PlayerItems : public PlayerStored<PlayerItems> {
    OBJECT(PlayerItems, PlayerStoredBase)
public:
    using Storage = ItemStorage;

    // A saved section whose orders ask for items.
    class IItemRequester {
    public:
        virtual int GetItemRequested(int id) const = 0;

    protected:
        ~IItemRequester() = default;
    };

    // A change that is still to be shown.
    struct OnItemUpdateStack {
        int ID = Item::NoKind;
        double Count = 0;
        Ref<SceneObject> Object;
        DisplayType Type = DisplayType::Normal;
        bool IsFirstItem = false;
    };
    using EffectStack = std::vector<OnItemUpdateStack>;

    // A change raises these in this order, with the kind and the signed difference. Loading raises none.
    static inline Event<int, double, SceneObject*> OnGlobalItemsUpdate;
    Event<int, double> ItemsUpdatedEvent;
    static inline Event<Player&, int, double> ItemsUpdatedEventGlobal;
    // The moment to show it. The flag tells the first gain of that kind ever.
    Event<int, double, SceneObject*, DisplayType, bool> ItemUpdatedEventEnd;
    static inline Event<Player&, int, double, SceneObject*, DisplayType, bool> ItemUpdatedEventEndGlobal;

    // Between these two, changes are made but not shown; the innermost bracket collects them. One that is left open
    // shows them by itself after three seconds.
    static void EffectDelayBegin();
    static EffectStack EffectDelayEnd();
    static void EffectDelayExecute(EffectStack stack, float seconds = 0);

    const std::vector<Owned<Storage>>& Storages() const { return storages; }
    // The first storage stands in for an unknown kind or name.
    Storage& GetStorage(int id) const;
    Storage& GetStorage(std::string_view name) const;
    // The first storage that would overflow.
    Storage* GetStorageTight(int id, double count, ProcessMethod method) const;
    Storage* GetStorageTight(const ItemList& items, ProcessMethod method) const;

    // The held stacks themselves, until the next load. Writing to them raises nothing.
    Item GetItem(int id) const;
    ItemList GetItems(const std::function<bool(const Item&)>& predicate) const;
    Item Experience() { return Held(Item::ExperienceID()); }
    Item Gems() { return Held(Item::GemID()); }
    Item Coins() { return Held(Item::CoinID()); }
    double ItemCount(int id) const { return GetItem(id).Count(); }
    // By all open orders together.
    int GetItemRequested(int id) const;

    bool CanAddItem(int id, double count, ProcessMethod method) const { return !GetStorageTight(id, count, method); }
    bool CanAddItems(const ItemList& items, ProcessMethod method) const { return !GetStorageTight(items, method); }
    bool AddItem(int id, double count, SceneObject* source, ProcessMethod method,
                 DisplayType display = DisplayType::Normal);
    bool AddItem(const Item& item, SceneObject* source, ProcessMethod method,
                 DisplayType display = DisplayType::Normal);
    // All or nothing.
    bool AddItems(const ItemList& items, SceneObject* source, ProcessMethod method,
                  DisplayType display = DisplayType::Normal);

    bool CanRemoveItem(int id, double count) const { return ItemCount(id) >= count; }
    bool CanRemoveItem(const Item& item) const { return item && CanRemoveItem(item.Id(), item.Count()); }
    bool CanRemoveItems(const ItemList& items) const { return NotEnought(items).empty(); }
    // New stacks of what is missing.
    ItemList NotEnought(const ItemList& items) const;
    bool RemoveItem(int id, double count, SceneObject* source = nullptr, DisplayType display = DisplayType::Normal);
    bool RemoveItem(const Item& item, SceneObject* source = nullptr, DisplayType display = DisplayType::Normal);
    // All or nothing.
    bool RemoveItems(const ItemList& items, SceneObject* source = nullptr, DisplayType display = DisplayType::Normal);

    // For the storage of that kind; of a list, for the first that is too small.
    void StorageRequestUpgrade(int id) const { Storage::OnUpgradeRequested(GetStorage(id)); }
    void StorageRequestUpgrade(const Item& item) const { StorageRequestUpgrade(item.Id()); }
    void StorageRequestUpgrade(const ItemList& items) const { EnsureRoom(items); }
    // Whether they fit. Otherwise the storage's upgrade has been requested.
    bool EnsureRoom(const ItemList& items) const;

    // Counts go to the destination's stack of the same kind; new kinds are appended as clones.
    static ItemList& AddItemsToListWithoutDuplicates(const Item& item, ItemList& destination);
    static ItemList& AddItemsToListWithoutDuplicates(const ItemList& items, ItemList& destination);

    std::string_view GetNameShort() const override { return "it"; }
    std::string_view GetNameFull() const override { return "Items"; }
    // Also during a visit: gifts and purchases arrive there too, and coming home loads the profile again.
    bool CanSave() const override { return Player::IsCurrent(GetPlayer()); }
    JsonObject Serialize() override;
    void BeforeDeserialize(const JsonObject& json) override;
    void Deserialize(const JsonObject& json) override;

    void OnWake() override;

private:
    Storage* FindStorage(std::string_view name) const;
    Item Held(int id);
    void Change(int id, double difference, SceneObject* source, DisplayType display);
    void Show(const OnItemUpdateStack& change);
    void Restore(const Item& item);

    std::vector<Owned<Storage>> storages;
    std::vector<ItemLight> startItems;

    std::set<int> shownKinds;
    // What a profile holds and today's data doesn't know. It is written back: a mistake in a table must not eat it.
    ItemList unknownItems;
    NameMap<int> unknownStorageLevels;
};

namespace ItemsHelpers {
inline PlayerItems* Items(const Player* player) { return PlayerItems::Get(player); }
}
