#pragma once

#include "engine/scene/Component.h"
#include "state/entities/EntityID.h"
#include "state/items/Item.h"

class AreaManager;
class Node;

// A rectangle of the map, around its object, that the player opens for a price and perhaps a wait. It is locked,
// locked with a running timer, locked and ready to be opened, or open: always as on the farm that is shown.
class Area : public Component {
    OBJECT(Area, Component)
public:
    // Only Normal ground is built on, wandered over and selected. A Frozen area also keeps its entities in place.
    enum class AreaMode { Normal, Frozen, Blocker };

    static void Install();

    Vector3 Size;
    AreaMode Mode = AreaMode::Normal;
    bool EnabledForClick = false;    // while locked it is clickable, also when it can't be opened
    bool UnlockedByDefault = false;  // and never saved
    uint8_t Level = 1;
    int OwnerIndex = -1;  // the area of older saves that this one replaces
    // When data leaves them out: those that share an edge with it.
    std::vector<Ref<Area>> Neighbours;

    // Its timer has started, or ended. One that starts may be a saved one, or one that was shortened.
    Event<bool> OnTimerStatus;
    static inline Event<Area&> OnTimerBegin, OnTimerEnd;
    // With whether it is open. Not only at a change: also at a neighbour's, and for every area after a load.
    Event<bool> OnUnlocked;
    static inline Event<Area&, bool> OnGlobalUnlocked;
    // The player has opened it, and has its reward. Never during a load.
    static inline Event<Area&> OnZoneUnlock;

    // Saves know it by this. One that has none takes a free one.
    int Index();

    // Its place

    Vector3 Center() const { return GetObject().Position(); }
    void SetCenter(Vector3 value) { GetObject().SetPosition(value); }
    Bounds ZoneBorder() const { return {Center(), Size}; }
    void SetZoneBorder(const Bounds& box);
    float Space() const { return Size.x * Size.z; }
    // At whatever height; the edges count.
    bool IsInside(Vector3 point) const;
    // A box that only touches it isn't.
    bool IsInside(const Bounds& box) const;
    // None before the map has its grid. When data leaves them out: those in its box, by ascending index.
    const std::vector<Node*>& Nodes();
    std::string serializedNodeCount() const { return Format("{0} nodes", nodesSerialized.size()); }
    // Enters its nodes in the manager's table.
    void Init();
    // The area that an entity belongs to, or none.
    static Area* GetDefaultArea(EntityID entityId);
    static AreaManager* GetAreaManager();

    // Its state

    bool Unlocked() const { return unlocked.value_or(false); }
    void SetUnlocked(bool value);
    // On the game clock. Above 0 from the payment until it is opened, so it may lie in the past.
    int64_t UnlockFinishTime() const { return unlockFinishTime; }
    void SetUnlockFinishTime(int64_t value);
    bool IsTimerRunning() const;
    // The timer's whole length.
    int UnlockTimeCashed() const { return unlockTimeCashed; }
    void SetUnlockTimeCashed(int seconds) { unlockTimeCashed = seconds; }
    bool IsClickable() const { return isClickable; }
    void SetClickable(bool value) { isClickable = value; }
    // Locked, beside an open one, within the player's level, and not paid for.
    bool EnabledForOpen() const;
    bool HaveError() const;

    // Between these two, changed areas are collected; at the end each tells its state once, and no neighbour does.
    static void UnlockingBegin();
    static void UnlockingEnd();

    void Set(bool value, bool /*apply*/) { SetUnlocked(value); }
    void Apply(bool /*recursive*/) {}
    // To the state of a new profile.
    void BeforeDeserialize();
    // To that of a profile which has opened it.
    void Deserialize();

    // Buying it

    // As the manager's controller answers at this moment; none in a scene without prices.
    std::optional<ItemList> Price() const;
    std::optional<ItemList> ItemPrice() const { return Price(); }
    std::optional<ItemList> Reward() const;
    int UnlockTime() const;
    // The price's worth in coins.
    double BasicPrice() const;

    // Asks for the payment, whether or not it is EnabledForOpen, or opens it when its timer is over. False when there
    // was nothing to do. These four do nothing on a friend's farm.
    bool TryUnlock();
    bool DoUnlock() { return TryUnlock(); }
    // Ends the timer for premium currency. The next TryUnlock opens it.
    void SpeedUp();
    // Gives the new finish time.
    int64_t SpeedUpTapTap();

private:
    friend class AreaManager;

    void OnWake() override { RegisterEntities(); }
    void RegisterEntities();
    void ApplyUnlockStatus();
    static void ApplyAllStatuses();
    static void VoteForOwnedEntities(Area& area, bool open);

    void OnPaid();
    void Open();
    Routine Timer();
    void EndTimer();
    void EndTimerEarly();

    static inline std::unordered_map<EntityID, Ref<Area>> entity2area{200};
    static inline std::optional<std::vector<Ref<Area>>> validateUnlockList;

    int index = -1;
    std::vector<int> nodesSerialized;
    // They take no taps while it is locked. When data leaves the list out: what the scene places in it.
    std::optional<std::vector<EntityID>> OwnedEntities;

    bool ownsByPlace = false, isClickable = false;
    std::optional<bool> unlocked;
    int64_t unlockFinishTime = 0;
    int unlockTimeCashed = 0;
    std::vector<Node*> nodes;
};
ENUM(Area::AreaMode, Normal, Frozen, Blocker)
