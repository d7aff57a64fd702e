/*
 * Lets a collectable animal wander around its spawn place, and holds back the base class's end of
 * a collect while an animation plays.
 */
#include "tourists/clickers/ClickerObjectAnimal.h"

#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "town/units/Unit.h"
#include "world/areas/AreaManager.h"

FIELDS(ClickerObjectAnimal, AnimationName, animal)

void ClickerObjectAnimal::OnObjectCreated() {
    Base::OnObjectCreated();
    // An authored animal takes precedence over the search. Both it and the animator may stay null,
    // which the later steps check.
    if (!animal) animal = GetObject().GetComponentBelow<Unit>();
    if (animal) animator = animal->GetObject().GetComponentBelow<Animator>();
}

void ClickerObjectAnimal::OnInit() {
    Base::OnInit();
    if (animator) {
        animator->SetBool("IsHungry", false);
        animator->SetBool("MoveAlways", true);
    }
    if (!animal) return;
    if (IsSpawnedOnLand()) animal->MoveAround(nullptr);
    else animal->MoveAround(SpawnArea.center, {SpawnArea.size.x, SpawnArea.size.z}, false);
}

// Its box is a whole area, or lies on ground that is built on.
bool ClickerObjectAnimal::IsSpawnedOnLand() const {
    const AreaManager* land = AreaManager::Instance();
    if (!land) return false;
    for (const ::Area* area : land->AllAreas())
        if (SamePosition(area->Center(), SpawnArea.center)) return true;
    const ::Area* under = AreaManager::FindArea(SpawnArea.center);
    return under && under->Mode == ::Area::AreaMode::Normal;
}

void ClickerObjectAnimal::OnCollected() {
    constexpr float answerSeconds = 1;
    // Taps stop first, because the object stays for another second and could otherwise be
    // collected twice. Without an animator the base finishes at once.
    StopTakingTaps();
    if (animal) {
        animal->Stop();
        animal->StopAllRoutines();
    }
    if (!animator) return Base::OnCollected();
    animator->SetBool("MoveAlways", false);
    animator->ResetTrigger("Move");
    animator->Play(AnimationName);
    CallTimeout([this] { Base::OnCollected(); }, answerSeconds);
}
