/*
 * Plays queued gift boxes one at a time. Show adds a box to showQueue and opens the window;
 * PlayNext moves the front one into activeElem and starts OpeningRoutine, which leads it through
 * its steps and waits for taps by way of goNext. At the end, CollectActive sends the items to the
 * counters and calls back, and the next box follows or the window closes. OnClose may cut in at
 * any step, so it does the same clearing up and collecting itself.
 */
#include "windows/lootbox/UILootbox.h"

#include "camera/GameCamera.h"
#include "engine/anim/Animator.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/object/Fields.h"
#include "engine/scene/Pool.h"
#include "state/items/PlayerItems.h"
#include "town/units/MobPrefabPool.h"
#include "ui/drops/AttractedParticles.h"
#include "ui/lists/GUIList.h"
#include "ui/windows/GUIManager.h"
#include "windows/lootbox/UILootboxItem.h"

FIELDS(UILootbox::MobsElem, Owner, mobs)
FIELDS(UILootbox, box, itemList, itemEffect, presentTypes, playOnPresentSpawn, mobs)
METHODS(UILootbox, GoNext)

// What the counters still wait for, from the tiles as far as those are there.
static void PlayDrop(UILootbox::QueueElem& box, const GUIList* tiles = nullptr) {
    // The flag is cleared at once, so a box may pass here twice and still drop only once: one that
    // PlayWaitingDrops has handled comes again through CollectActive.
    if (!std::exchange(box.PlayDropEffect, false)) return;
    PlayerItems::EffectStack gains;
    for (int index = int(box.ItemList.size()); index-- > 0;) {
        GUIItem* tile = tiles ? (*tiles)[index] : nullptr;
        // An item whose tile is absent or hidden still drops, only without a source.
        SceneObject* source = tile && tile->GetObject().IsActive() ? &tile->GetObject() : nullptr;
        const Item& item = box.ItemList[size_t(index)];
        gains.push_back({item.Id(), item.Count(), source, DisplayType::Drop, false});
    }
    PlayerItems::EffectDelayExecute(std::move(gains));
}

// Asking for a box

void UILootbox::Show(ItemList items, ItemList itemsBonus, BoxLevel level, RewardOwner owner, bool inQueue,
                     bool playDropEffect, Callback<> onCollected) {
    Show({level, std::move(items), std::move(itemsBonus), playDropEffect, std::move(onCollected)}, inQueue, owner);
}

void UILootbox::Show(ItemList items, BoxLevel level, RewardOwner owner, bool inQueue, bool playDropEffect,
                     Callback<> onCollected) {
    Show(std::move(items), ItemList(), level, owner, inQueue, playDropEffect, std::move(onCollected));
}

void UILootbox::ShowWithLocked(ItemList items, ItemList itemsLocked, BoxLevel level, RewardOwner owner, bool inQueue,
                               bool playDropEffect, Callback<> onCollected) {
    Show(std::move(items), std::move(itemsLocked), level, owner, inQueue, playDropEffect, std::move(onCollected));
}

void UILootbox::Show(QueueElem box, bool inQueue, RewardOwner owner) {
    auto* window = GetElement<UILootbox>();
    // The player has the items already; whoever shows them otherwise must go on.
    if (!window) return PlayDrop(box), box.OnCollect();
    window->owner = owner;
    window->showQueue.push_back(std::move(box));
    // An open window needs no more than the entry in the queue: OpeningRoutine looks there when
    // its box is done. If opening fails below, the box stays queued and its OnCollect waits, but
    // its drop is played.
    if (window->IsOpened()) return;
    if (inQueue) GUIManager::OpenWindowQueued<UILootbox>();
    else if (!window->WindowBase::Open()) window->PlayWaitingDrops();
}

// Nobody knows when the boxes that are left will be opened, and the counters would be wrong until then.
void UILootbox::PlayWaitingDrops() {
    for (QueueElem& waiting : showQueue) PlayDrop(waiting);
}

// Opening and closing

void UILootbox::OnWake() { Player::OnBeforeLoad.AddOnce<&UILootbox::Forget>(this); }

// The next farm may be another one, and this one's storages hold the items.
void UILootbox::Forget(Player& player, bool) {
    if (!Player::IsCurrent(&player)) return;
    // Both are emptied before Close, so that OnClose finds nothing to drop or to call back for.
    showQueue.clear();
    activeElem.reset();
    if (IsOpened()) Close(true);
}

void UILootbox::OnOpen() {
    if (showQueue.empty()) Close();  // it was forced open
    else PlayNext();
}

void UILootbox::OnClose() {
    // The routine and the particles are stopped before CollectActive empties activeElem, which
    // both of them read.
    opening.Stop();
    StopSparkles();
    GameCamera::Unblock(this);
    ClearParticles();
    PlayWaitingDrops();
    CollectActive();
}

// One box

void UILootbox::PlayNext() {
    activeElem = std::move(showQueue.front());
    showQueue.pop_front();
    StartRoutine(opening, OpeningRoutine());
}

Routine UILootbox::WaitForTap() {
    while (!goNext) co_await NextFrame();
}

Routine UILootbox::OpeningRoutine() {
    constexpr auto everything = GameCamera::Restrictions::Everything;
    box->Deinit();  // one that the back key has left there
    itemList->Clear();
    goNext = false;
    GameCamera::Block(this, everything);
    co_await Seconds(0.5f);
    ShowBox();
    co_await NextFrame();
    GameCamera::Unblock(this);
    co_await WaitForTap();

    GameCamera::Block(this, everything);
    Unwrap();
    co_await Seconds(1);
    ListItems();
    co_await Seconds(0.2f);

    goNext = false;
    GameCamera::Unblock(this);
    pitchOffset = -0.1f;
    spawnPoint = boxAnimator ? boxAnimator->GetObject().ToWorld({0, 0.3f, 0}) : box->GetObject().Position();
    // Set before the first burst, since OnHit counts it down while the others are still being
    // sent.
    numIncomplete = int(activeElem->ItemList.size());
    for (int index = 0; index < std::ssize(activeElem->ItemList); ++index) {
        Burst(index);
        co_await Seconds(0.25f);
    }

    co_await WaitForTap();
    StopSparkles();
    if (numIncomplete > 0) {
        FinishFlight();
        co_await WaitForTap();
    }
    PutBoxAway();
    // Close collects the box through OnClose; with more boxes to come the window stays open, so it
    // is collected here, before PlayNext overwrites activeElem.
    if (showQueue.empty()) {
        Close();
    } else {
        CollectActive();
        PlayNext();
    }
}

void UILootbox::ShowBox() {
    // With three presentTypes, Legendary (3) becomes min(3, 2) = 2, the last look. There must be
    // at least one.
    const auto look = std::min(size_t(activeElem->Level), presentTypes.size() - 1);
    SceneObject* shown = box->Init(presentTypes.at(look));
    boxAnimator = shown ? shown->GetComponentBelow<Animator>() : nullptr;
    if (boxAnimator) boxAnimator->Play("Idle");
    Sound::Play("cardboard_put");
    PlaySpawnEffects();
    for (const MobsElem& elem : mobs)
        for (MobPrefabPool* mob : elem.mobs) mob->GetObject().SetActive(elem.Owner == owner);
}

void UILootbox::Unwrap() {
    Sound::Play("boxPick");
    Sound::Play("unwrap");
    if (boxAnimator) boxAnimator->CrossFadeInFixedTime("Open", 0.2f);
    for (const MobsElem& elem : mobs)
        if (elem.Owner == owner)
            for (MobPrefabPool* mob : elem.mobs) mob->RestartClickerAnim();
}

void UILootbox::ListItems() {
    Sound::Play("fly_out");
    Sound::Play("shining");
    sparkles = Sound::Play("sparkles_loop");
    for (const Item& item : activeElem->ItemList) {
        auto* tile = itemList->GetItem<UILootboxItem>();
        // Paused until its first hit, by which OnHit chooses the sound. Name and count stay hidden
        // until then.
        tile->Pause();
        tile->Init(item.Id(), "", true);
    }
}

UILootboxItem& UILootbox::Tile(int index) const { return dynamic_cast<UILootboxItem&>(*(*itemList)[index]); }

void UILootbox::Burst(int index) {
    const Item& item = activeElem->ItemList[size_t(index)];
    Spawned<> effect = Pool::Get("particles").Spawn(*itemEffect, spawnPoint);
    auto* burst = effect ? effect->GetComponent<AttractedParticles>() : nullptr;
    activeParticles.emplace_back(burst);
    // An item without a burst is never counted as arrived, so a tap leads to FinishFlight, which
    // fills its tile.
    if (burst)
        burst->Play(item.Data(), item.Count(), nullptr, &Tile(index).GetObject(), {},
                    {this, [this, index](bool isLast) { OnHit(index, isLast); }});
}

void UILootbox::OnHit(int index, bool isLast) {
    UILootboxItem& tile = Tile(index);
    if (auto sound = Sound::Play(tile.IsPaused() ? "shine_vibrato" : "shine_short"))
        sound->SetPitch(sound->Pitch() + pitchOffset);
    // The pitch climbs with each hit, ever more slowly towards 0.5: from -0.1 to -0.07, then to
    // -0.0415.
    pitchOffset = Lerp(pitchOffset, 0.5f, 0.05f);

    const double count = activeElem->ItemList[size_t(index)].Count();
    if (!isLast) return tile.Hit(count);
    tile.LastHit(count);
    activeParticles[size_t(index)] = nullptr;
    --numIncomplete;
}

// The player doesn't wait for what still flies.
void UILootbox::FinishFlight() {
    // The tap that cut the flight short must not put the box away as well. The bursts go before
    // the tiles get their full counts, so no late hit follows.
    goNext = false;
    ClearParticles();
    for (int index = int(activeElem->ItemList.size()); index-- > 0;)
        Tile(index).LastHit(activeElem->ItemList[size_t(index)].Count());
}

void UILootbox::PutBoxAway() {
    if (!box->CurrentPrefab()) return;
    Sound::Play("fush");
    box->Deinit();
    PlaySpawnEffects();
}

void UILootbox::CollectActive() {
    if (!activeElem) return;
    // Whoever hears of it may ask for the next box.
    QueueElem collected = std::move(*activeElem);
    activeElem.reset();
    // The tiles are still there as sources; the next OpeningRoutine clears them.
    PlayDrop(collected, itemList);
    collected.OnCollect();
}

void UILootbox::ClearParticles() {
    for (const Spawned<AttractedParticles>& burst : activeParticles)
        if (burst) burst->Despawn();
    activeParticles.clear();
}

void UILootbox::PlaySpawnEffects() const {
    for (ParticleSystem* system : playOnPresentSpawn) system->Play();
}

// Forgetting the sound makes a second call do nothing, as when OnClose follows the routine's own.
void UILootbox::StopSparkles() {
    if (sparkles) sparkles->Stop(0.25f);
    sparkles = nullptr;
}
