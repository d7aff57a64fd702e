/*
 * Takes a pooled collectable through its life: Init ties it to a group and place, Collect asks the
 * manager and then announces the collect, and OnDespawned wipes it for the next use. Enabling and
 * disabling keep the shared list of existing ones up to date.
 */
#include "tourists/clickers/ClickerObject.h"

#include "engine/object/Fields.h"
#include "presentation/effects/AudioController.h"
#include "state/player/Player.h"
#include "tourists/clickers/ClickerManager.h"

FIELDS(ClickerObject, soundOnCollect, ClickableForOtherPlayer, defaultGroupIndex)

PrefabGroup* ClickerObject::Group() const {
    if (group) return group;
    const ClickerManager* manager = ClickerManager::Instance();
    return manager ? manager->FindGroup<PrefabGroup>(defaultGroupIndex) : nullptr;
}

void ClickerObject::Init(PrefabGroup* ownGroup, ClickerObjectInfo* member, ClickerArea* area, const Bounds& box) {
    // All fields are set before OnInit and OnSpawn, whose receivers may read them.
    group = ownGroup;
    Info = member;
    Area = area;
    SpawnArea = box;
    OnInit();
    OnSpawn(*this);
}

bool ClickerObject::Collect() {
    if (!ClickableForOtherPlayer && !Player::IsAtHome()) return false;
    if (PrefabGroup* own = Group(); own && !own->Owner->DoClick(*this)) return false;
    OnCollected();
    OnCollectThis();
    OnCollect(*this);
    AudioController::Play(soundOnCollect);
    return true;
}

void ClickerObject::OnTap() {
    if (IsClickable()) Collect();
}

void ClickerObject::OnObjectCreated() {
    Base::OnObjectCreated();
    // Remembers the values it was created with, so that changes made for one spawn don't carry
    // over when the pool hands the object out again.
    wokeWith = {soundOnCollect, ClickableForOtherPlayer, defaultGroupIndex};
}

void ClickerObject::OnObjectEnabled() {
    constexpr size_t usualCount = 20;
    existing.reserve(usualCount);
    existing.push_back(this);
}

void ClickerObject::OnObjectDisabled() { std::erase(existing, this); }

void ClickerObject::OnDespawned() {
    Base::OnDespawned();
    OnCollectThis.Clear();
    group = nullptr;
    Info = nullptr;
    Area = nullptr;
    SpawnArea = {};
    soundOnCollect = wokeWith.sound;
    ClickableForOtherPlayer = wokeWith.forOtherPlayer;
    defaultGroupIndex = wokeWith.groupIndex;
}
