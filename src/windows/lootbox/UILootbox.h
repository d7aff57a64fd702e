#pragma once

#include "camera/sound/Sound.h"
#include "state/items/Item.h"
#include "ui/windows/WindowBase.h"

namespace Engine {
class ParticleSystem;
}
class AttractedParticles;
class GUIList;
class MobPrefabPool;
class Player;
class UILootboxItem;

// How precious a gift box looks.
enum class BoxLevel : uint8_t { Normal, Rare, Epic, Legendary };
ENUM(BoxLevel, Normal, Rare, Epic, Legendary)

// Whose characters stand beside the box.
enum class RewardOwner { Delivery, ChristmasTree };
ENUM(RewardOwner, Delivery, ChristmasTree)

// Presents rewards as gift boxes, one after the other: a tap opens the box, its items fly into a row of tiles, and
// another tap finishes it. The items are in the storages before; only their way to the counters is left to show.
class UILootbox : public WindowBase {
    OBJECT(UILootbox, WindowBase)
public:
    struct QueueElem {
        BoxLevel Level = BoxLevel::Normal;
        ::ItemList ItemList, LockedItemList;  // the latter only comes along
        bool PlayDropEffect = true;           // else whoever asked for the box shows its items fly to the counters
        Callback<> OnCollect;                 // the window is still open when more boxes follow
    };
    struct MobsElem {
        RECORD(MobsElem)
        RewardOwner Owner = RewardOwner::Delivery;
        std::vector<Ref<MobPrefabPool>> mobs;
    };

    static void Show(ItemList items, ItemList itemsBonus, BoxLevel level = BoxLevel::Normal,
                     RewardOwner owner = RewardOwner::ChristmasTree, bool inQueue = false, bool playDropEffect = true,
                     Callback<> onCollected = {});
    static void Show(ItemList items, BoxLevel level = BoxLevel::Normal, RewardOwner owner = RewardOwner::ChristmasTree,
                     bool inQueue = false, bool playDropEffect = true, Callback<> onCollected = {});
    static void ShowWithLocked(ItemList items, ItemList itemsLocked, BoxLevel level = BoxLevel::Normal,
                               RewardOwner owner = RewardOwner::ChristmasTree, bool inQueue = false,
                               bool playDropEffect = true, Callback<> onCollected = {});
    // In the queue, the window waits until no other is open. It shows the characters of the latest owner.
    static void Show(QueueElem box, bool inQueue, RewardOwner owner);

    // The player's tap.
    void GoNext() { goNext = true; }

    void OnWake() override;

protected:
    bool TryOpen() override { return !showQueue.empty(); }
    void OnOpen() override;
    void OnClose() override;

private:
    void Forget(Player& player, bool);
    void PlayWaitingDrops();
    void PlayNext();
    Routine OpeningRoutine();
    Routine WaitForTap();

    // The steps of a box
    void ShowBox();
    void Unwrap();
    void ListItems();
    void Burst(int index);
    void OnHit(int index, bool isLast);
    void FinishFlight();
    void PutBoxAway();
    void CollectActive();

    UILootboxItem& Tile(int index) const;
    void ClearParticles();
    void PlaySpawnEffects() const;
    void StopSparkles();

    Ref<MobPrefabPool> box;
    Ref<GUIList> itemList;
    Ref<SceneObject> itemEffect;
    std::vector<Ref<SceneObject>> presentTypes;  // by BoxLevel; the last also stands for those beyond
    std::vector<Ref<ParticleSystem>> playOnPresentSpawn;
    std::vector<MobsElem> mobs;

    std::deque<QueueElem> showQueue;
    std::optional<QueueElem> activeElem;
    RewardOwner owner = RewardOwner::ChristmasTree;
    bool goNext = false;

    // Of the box that is being shown
    RoutineHandle opening;
    Ref<Animator> boxAnimator;
    Sound::Playing sparkles;
    Vector3 spawnPoint;
    std::vector<Spawned<AttractedParticles>> activeParticles;  // by the item's index; those that have arrived are none
    float pitchOffset = 0;
    int numIncomplete = 0;
};
