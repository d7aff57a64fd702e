#pragma once

#include "core/data/DatabaseCategory.h"
#include "core/formulas/Expression.h"
#include "engine/object/Listening.h"
#include "engine/scene/Component.h"
#include "engine/system/Json.h"
#include "town/units/UnitPath.h"

class EntityBase;
class EntityData;
class Player;

// Rations the walk-in customers. A few may hold a position at the counter at once, and each who walks in with a new
// order spends a token of a pool that fills up again with time and with each level. It also keeps one customer of each
// kind on every farm, and tells them their ways.
class CustomerSpawner : public Component {
    OBJECT(CustomerSpawner, Component)
public:
    struct UnitPathInfo {
        RECORD(UnitPathInfo)
        Ref<EntityData> Unit;
        ::UnitPath Path;              // where he comes and goes
        ::UnitPath CustomQuestPoint;  // his own counter; without ways he uses the shared one
    };

    // Positions. Those who hold one:
    static inline std::vector<Ref<EntityBase>> ActivePool;
    static uint8_t MaxCustomers();
    static bool CanTakePosition(const EntityBase& entity, bool onlyTradeSpace);
    // Unless for free, it costs a token.
    static void TakePosition(EntityBase& entity, bool forFree);
    static void FreePosition(EntityBase& entity, bool redeemPoint);
    static bool IsActive(const EntityBase& entity);

    // Tokens. The event tells their number; also that a position is free again, with the number unchanged.
    static inline Event<int> OnQuestPoolChanged;
    static int QuestPoolSize();
    static int QuestPoolCooldown();
    static int CurrentQuestPool() { return currentQuestPool; }
    static void SetCurrentQuestPool(int value);
    // The second of the game clock at which the next token comes; -1 while none is due.
    static int64_t QuestPoolUpdateTime();

    // None for a kind without an entry.
    static const UnitPathInfo* UnitPath(const EntityData* kind);
    // For those who author the scene: an entry for each kind of the category that has none.
    void AddLackingNPC();

    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void StartCooldown(int tokens);
    Routine Refill();
    void OnPlayerLeveled(Player& player);

    void FillData(EntityBase& entity);
    void RestoreNPC(Player& player, bool isFirstLoad);

    JsonObject Save() const;
    void Load(const JsonObject& saved);

    static inline Ref<CustomerSpawner> instance;
    static inline int currentQuestPool = 0;

    uint8_t maxCustomers = 2;
    DatabaseCategory customerCategory;
    Expression questPoolSize = "floor(3 + L*0.1)", questPoolCooldown = "300";  // of L, the level
    ::UnitPath PlayerBase;                                                     // the shared counter
    std::vector<UnitPathInfo> Pathes;

    int64_t questPoolUpdateTime = 0;
    RoutineHandle cooldownRoutine;
    Listening heard{this};
};
