/*
 * Turns the states of a train into animator parameters: the triggers Move, Add and Remove, and the
 * numbers Speed and Count. Each call reaches all the carriage's usable animators with the same
 * values, which are read from the owning train beforehand. Taps are passed on to that train.
 */
#include "tourists/tourists/Carriage.h"

#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "tourists/tourists/EntityTouristController.h"
#include "tourists/tourists/Train.h"

FIELDS(Carriage, Animators)

static const int32_t idMove = NameHash("Move"), idAdd = NameHash("Add"), idRemove = NameHash("Remove"),
                     idSpeed = NameHash("Speed"), idCount = NameHash("Count");

// An animator that is null or not yet initialized is passed over, and nothing here repeats the
// call for it later.
template <class Act> static void ForEach(const std::vector<Ref<Animator>>& animators, Act act) {
    for (Animator* animator : animators)
        if (animator && animator->IsInitialized()) act(*animator);
}

// Not a head count: 1 says that somebody has arrived, and 0 also covers a missing train or owner.
int Carriage::Passengers() const {
    const EntityTouristController* centre = Owner ? Owner->Owner() : nullptr;
    return centre && centre->GotArrived() ? 1 : 0;
}

void Carriage::Moving() {
    // The speed is 2 while the train is sped up and 1 otherwise, also without an owner.
    ForEach(Animators, [speed = Owner && Owner->IsSpeedUp() ? 2.f : 1.f](Animator& animator) {
        animator.SetFloat(idSpeed, speed);
        animator.SetTrigger(idMove);
        // A trigger stays set until a transition uses it, so a leftover Add or Remove could still
        // fire during the ride.
        animator.ResetTrigger(idAdd);
        animator.ResetTrigger(idRemove);
        animator.SetInteger(idCount, 0);
    });
}

void Carriage::Idle() {
    ForEach(Animators, [count = Passengers()](Animator& animator) {
        // An unused Move could set the halted carriage going again.
        animator.ResetTrigger(idMove);
        animator.SetFloat(idSpeed, 0);
        animator.SetInteger(idCount, count);
    });
}

void Carriage::SetSpeed(float speed) {
    ForEach(Animators, [speed](Animator& animator) { animator.SetFloat(idSpeed, speed); });
}

void Carriage::Load() {
    ForEach(Animators, [count = Passengers()](Animator& animator) {
        // The count goes in before the trigger, so that the transition already finds the new
        // number.
        animator.SetInteger(idCount, count);
        animator.SetTrigger(idAdd);
    });
}

void Carriage::Unload() {
    ForEach(Animators, [count = Passengers()](Animator& animator) {
        animator.SetInteger(idCount, count);
        animator.SetTrigger(idRemove);
    });
}

void Carriage::OnTap() {
    if (Owner) Owner->OnTap();
}
