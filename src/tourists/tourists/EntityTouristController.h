#pragma once

#include "core/data/DatabaseCategory.h"
#include "engine/object/Listening.h"
#include "state/entities/EntityBase.h"
#include "state/items/UpgradeableValue.h"
#include "tourists/tourists/ITouristSpot.h"

class ComponentJobQueueData;
class ComponentMapObjectData;
class EntityNPC;
class EntityTourist;
class Train;

// The tourist centre. A timer on its own queue brings the train, a tap lets the tourists out, and the train leaves. It
// also knows where tourists can go, and who has booked what. It has to do only with its own player's entities.
class EntityTouristController : public EntityBase {
    OBJECT(EntityTouristController, EntityBase)
public:
    // A kind of tourists that may come.
    struct MobKind {
        RECORD(MobKind)
        int Entity = 0;  // the kind's id
        int Level = 1;
        int MaxCount = 3;
        std::vector<DatabaseCategory> PlayerGot;  // it only comes to a player who has something of each

        std::vector<Ref<EntityTourist>> Existing;
    };
    // A kind of spots.
    struct SpotInfo {
        const TypeInfo* Type = nullptr;
        EntityData* Data = nullptr;
        bool GiveTasks = false;
        std::vector<Ref<ITouristSpot>> Existing;
    };
    // A booking.
    struct SpotConnection {
        SpotInfo* Owner = nullptr;
        Ref<EntityTourist> Tourist;
        Ref<ITouristSpot> Spot;
    };

    // The current player's; null when there is none.
    static EntityTouristController* Current() { return current; }

    UpgradeableValue Capacity;    // the most tourists in town at once
    UpgradeableValue SpawnCount;  // how many one train brings
    int TouristTasksAsked = 2;
    int ArriveCooldown = 7200;  // seconds
    int PresentGenerator = 0;   // an order kind's id; what its orders ask for is what a present holds
    std::vector<MobKind> mobs;

    // The train stands at the station, or an arrival needed none.
    Event<> OnArrived;
    Event<> OnReleased;
    // A spot that is destroyed frees nobody: its tourists are told.
    static inline Event<EntityTourist&, ITouristSpot&> OnSpotBooked, OnSpotFreed;

    bool IsSpeedUp() const { return isSpeedUp; }
    Train* Vehicle() const;
    ComponentMapObjectData* Map() const { return map; }
    ComponentJobQueueData* Job() const { return job; }
    // Where tourists come out and go home.
    Vector3 PreEntrancePoint() const;
    // Those in town, also those on their way home.
    const std::vector<Ref<EntityTourist>>& Existing() const { return existing; }
    // Tourists have arrived and wait for a tap.
    bool GotArrived() const;
    // The text that tells why they can't come out yet; empty when a tap lets them.
    std::string_view WaitsFor() const;
    // The text that tells when the next guests come, or what keeps them.
    std::string_view ArrivalNews() const;

    // Nothing while a timer runs or somebody waits.
    void StartTimer(int seconds);
    // For premium currency; without enough of it the bank opens.
    void SpeedUp();
    // True when the tap is used up, and no window is to open.
    bool ReleaseTourists(bool isOwn);

    // The spots

    const std::vector<SpotInfo>& Spots() const { return spots; }
    SpotInfo* GetInfo(const EntityData* kind);
    SpotInfo* GetInfo(const EntityBase& entity) { return GetInfo(&entity.GetEntityData()); }
    // In place of his former booking. Whether there is room is the caller's question.
    void TouristBook(EntityTourist& tourist, ITouristSpot& spot);
    void TouristFree(EntityTourist& tourist);
    // In the order of booking; the list is live while the spot stands.
    const std::vector<SpotConnection>& GetAttached(const ITouristSpot& spot) const;
    bool IsSpotFull(const ITouristTarget& target) const;
    int TotalPlacesBooked() const;
    ITouristSpot* GetRandomSpot(const EntityTourist& tourist, const ITouristSpot* currentSpot) const;
    // What a new tourist may wish for.
    std::vector<EntityData*> GetPossibleTargets() const;

    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

protected:
    void Init() override;
    void OnDestroy(bool isClearing) override;
    void OnViewEnable() override;
    void OnViewDisable() override;

private:
    // Before its level it is there, but hidden.
    bool IsOpen() const;
    void OpenAtLast(EntityBase& repaired);
    void StartCycle();

    MobKind* MobKindOf(const EntityNPC& npc);
    void UseTourist(EntityNPC& npc);
    void FreeTourist(EntityNPC& npc);

    void OnJobFinished() { TouristsArrived(); }
    void TouristsArrived();
    void OnVehicleBack() { OnArrived(); }
    void OnCapacityUpgraded() { ReleaseTourists(true); }
    Routine SpawnRoutine();
    void SpawnOne(std::vector<size_t>& eligible);

    void BuildSpots();
    void OnSpotCreated(EntityBase& entity);
    void OnSpotDestroyed(EntityBase& entity, bool isClearing);

    static inline Ref<EntityTouristController> current;

    // The entity's own components, which stay readable as long as it does.
    ComponentMapObjectData* map = nullptr;
    ComponentJobQueueData* job = nullptr;
    Ref<Train> vehicle;
    std::vector<Ref<EntityTourist>> existing;
    bool isSpeedUp = false;
    RoutineHandle spawnRoutine;

    std::vector<SpotInfo> spots;
    // By the objects' identities.
    std::map<uint64_t, SpotConnection> mobCon;
    std::map<uint64_t, std::vector<SpotConnection>> spotCon;
    Listening heard{this};
};
