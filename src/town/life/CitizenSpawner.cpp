/*
 * Fills a farm with townsfolk a few seconds apart. A load, a level-up or switching the spawner on
 * starts MobSpawnRoutine(), which picks the eligible kinds once and then lets CreateMob() draw
 * from them. Each kind's Existing bars a second one, while the member list existing holds the
 * temporary entities that CleanupMobs() has to destroy. Forget() drops both, before a load and
 * within a cleanup.
 */
#include "town/life/CitizenSpawner.h"

#include "core/collections/ExList.h"
#include "engine/object/Fields.h"
#include "quests/lines/QuestData.h"
#include "quests/lines/QuestManager.h"
#include "state/entities/PlayerEntities.h"

FIELDS(CitizenSpawner::MobKind, Entity, Level, NeededQuests, PlayerGot, HomePoint)
FIELDS(CitizenSpawner, mobs, isEnabled)

void CitizenSpawner::OnWake() {
    instance = this;
    Player::OnLoaded.Add<&CitizenSpawner::OnPlayerLoaded>(this);
    Player::OnLevelUp.Add<&CitizenSpawner::DoSpawn>(this);
    // The load clears them away. Destroyed here, they would reject their orders and start the order timer.
    Player::OnBeforeLoad.Add<&CitizenSpawner::Forget>(this);
}

void CitizenSpawner::OnPlayerLoaded(Player& player, bool) {
    existing.clear();
    DoSpawn(player);
}

void CitizenSpawner::SetSpawningEnabled(bool value) {
    if (std::exchange(isEnabled, value) == value) return;
    if (!value) CleanupMobs();
    else if (Player::Active()) DoSpawn(*Player::Active());
}

void CitizenSpawner::DoSpawn(Player& player) { StartRoutine(loading, MobSpawnRoutine(&player)); }

Routine CitizenSpawner::MobSpawnRoutine(Ref<Player> player) {
    // These point into mobs, which must not be resized while the routine runs.
    std::vector<MobKind*> eligible = FilterMobs(*player, mobs);
    co_await Seconds(1);
    // With five kinds of which two are eligible there are five draws from two; a repeat makes
    // nothing but still costs its pause.
    for (size_t attempt = 0; attempt < mobs.size() && player; ++attempt) {
        CreateMob(eligible, *player);
        co_await Seconds(Random::Range(1.f, 4.f));
    }
}

std::vector<CitizenSpawner::MobKind*> CitizenSpawner::FilterMobs(const Player& player, std::span<MobKind> kinds) {
    auto isComplete = [&](const QuestData* quest) { return QuestManager::Get(&player)->IsComplete(quest); };
    auto isOwned = [&](const EntityData* kind) { return PlayerEntities::Get(&player)->CountOf(kind) > 0; };
    std::vector<MobKind*> eligible;
    for (MobKind& kind : kinds)
        if (player.Level() >= kind.Level && std::ranges::all_of(kind.NeededQuests, isComplete) &&
            std::ranges::all_of(kind.PlayerGot, isOwned))
            eligible.push_back(&kind);
    return eligible;
}

void CitizenSpawner::CreateMob(std::span<MobKind* const> kinds, Player& player) {
    MobKind* kind = ExList::GetRandom(kinds);
    PlayerEntities* list = PlayerEntities::Get(&player);
    if (!kind || kind->Existing || list->CountOf(kind->Entity) > 0) return;
    EntityBase* made = EntityBase::Create(kind->Entity, kind->HomePoint, 0, list);
    if (!made) return;
    // Set only after success, so a failed creation can be tried again by a later draw.
    kind->Existing.emplace().push_back(made);
    if (made->IsTemporary()) existing.push_back(made);
}

void CitizenSpawner::Forget() {
    // A run still waiting would otherwise go on making mobs after the marks are gone.
    loading.Stop();
    for (MobKind& kind : mobs) kind.Existing.reset();
    existing.clear();
}

void CitizenSpawner::CleanupMobs() {
    // Moved out first, because Forget() clears the list.
    std::vector<Ref<EntityBase>> made = std::move(existing);
    Forget();
    for (EntityBase* entity : made)
        if (entity) entity->Destroy();
}
