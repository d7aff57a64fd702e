#pragma once

#include "engine/scene/Component.h"

class EntityBase;
class EntityData;
class Player;
class QuestData;

// Brings the townsfolk, one by one, after each load and each level-up. A visited farm gets its own.
class CitizenSpawner : public Component {
    OBJECT(CitizenSpawner, Component)
public:
    struct MobKind {
        RECORD(MobKind)
        Ref<EntityData> Entity;
        int Level = 1;
        std::vector<Ref<QuestData>> NeededQuests;
        std::vector<Ref<EntityData>> PlayerGot;  // the player owns one of each
        Vector3 HomePoint;

        // Once there is this list, the kind is not made again before the next cleanup.
        std::optional<std::vector<Ref<EntityBase>>> Existing;
    };

    // The newest; null when there is none.
    static CitizenSpawner* Instance() { return instance; }

    // Switching it off removes those it made, but a load or a level-up brings them again all the same.
    bool SpawningEnabled() const { return isEnabled; }
    void SetSpawningEnabled(bool value);

    // A run makes as many attempts as there are kinds, and each may draw one that is there already.
    void DoSpawn(Player& player);
    // Saved entities stay.
    void CleanupMobs();
    void CreateMob(std::span<MobKind* const> kinds, Player& player);
    static std::vector<MobKind*> FilterMobs(const Player& player, std::span<MobKind> kinds);

    void OnWake() override;

private:
    void OnPlayerLoaded(Player& player, bool isFirstLoad);
    void Forget();
    Routine MobSpawnRoutine(Ref<Player> player);

    static inline Ref<CitizenSpawner> instance;

    std::vector<MobKind> mobs;
    bool isEnabled = true;

    RoutineHandle loading;
    std::vector<Ref<EntityBase>> existing;
};
