/*
 * Translates an animal's states, collections and clicks into animator parameters and walking. Init
 * looks up the owner, its Unit and the Animator, and subscribes only if it has them all, which is
 * why the handlers use them unchecked. Moods are lasting booleans, while triggers start single
 * reactions. Walking belongs to PRODUCE and is interrupted while the yard is dragged.
 */
#include "entities/producers/AnimalViewController.h"

#include "economy/production/ComponentJobQueueData.h"
#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "entities/producers/EntityYard.h"
#include "presentation/effects/AudioController.h"
#include "town/units/Unit.h"
#include "world/map/Map.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(AnimalViewController, anim, startSound)

void AnimalViewController::Init(EntityBase* entity, EntityData&) {
    owner = dynamic_cast<EntityAnimal*>(entity);
    if (!owner) return;
    unit = owner->GetViewComponentInChildren<Unit>();
    if (!unit || !anim) {
        const char* missing = unit ? "Animator" : "Unit";
        return Log::Error(Format("[AnimalViewController: {0}] {1} not found", GetObject().Name(), missing), this);
    }

    // Gives the animator a defined mood before the first event; it is the hungry one, whatever the
    // queue holds.
    OnCollected();
    owner->OnStateChangedEvent.AddOnce<&AnimalViewController::OnStateChanged>(this);
    owner->OnCollected.AddOnce<&AnimalViewController::OnCollected>(this);
    if (auto* map = owner->MapObjectData()) map->OnSelectSecond.AddOnce<&AnimalViewController::OnClick>(this);
    Map::OnDragStart.AddOnce<&AnimalViewController::MapOnDragStart>(this);
    // Not only at a confirmation: the animals must walk on after a cancelled drag too.
    Map::OnDragFinalize.AddOnce<&AnimalViewController::MapOnDragFinalize>(this);
}

void AnimalViewController::OnStateChanged(EntityBase&, EntityState state) {
    using enum EntityState;
    if (state == NONE || state == IDLE) {
        unit->Stop();
        // Idleness alone does not tell a fed animal from a hungry one, so the queue is asked
        // whether a product waits.
        SetMood(owner->Jobs()->GotDrop() ? Mood::Ready : Mood::Hungry);
        anim->SetTrigger("Idle");
    } else if (state == PRODUCE) {
        AudioController::Play(startSound);
        SetMood(Mood::Content);
        anim->SetTrigger("Feed");
        Walk();
    } else if (state == STATIC) {
        unit->Stop();
        SetMood(Mood::Content);
    }
}

void AnimalViewController::OnCollected() {
    SetMood(Mood::Hungry);
    anim->SetTrigger("Collect");
}

void AnimalViewController::OnClick() { anim->SetTrigger("Click"); }

void AnimalViewController::SetMood(Mood mood) {
    // Both are written each time, so the two are never true together; Content is neither.
    anim->SetBool("IsHungry", mood == Mood::Hungry);
    anim->SetBool("IsReady", mood == Mood::Ready);
}

void AnimalViewController::Walk() {
    // An animal without a yard, or whose yard has no path, is given no new walk.
    if (const UnitPath* path = owner->Yard() ? owner->Yard()->GetPath() : nullptr) unit->MoveAround(path, nullptr);
}

bool AnimalViewController::IsYard(const IMapObject* object) const {
    // The map hands over map objects and not entities, so the yard is recognised by its scene
    // object. A null object is never the yard.
    return object && owner && owner->Yard() && &object->GetSceneObject() == owner->Yard()->ViewGameObject();
}

void AnimalViewController::MapOnDragStart(IMapObject& object) {
    if (IsYard(&object)) unit->Stop();
}

void AnimalViewController::MapOnDragFinalize(IMapObject* object) {
    // The state is read again here, because production may have ended during the drag; such an
    // animal stays where it stands.
    if (IsYard(object) && owner->CurrentEntityState() == EntityState::PRODUCE) Walk();
}
