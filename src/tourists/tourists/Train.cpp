/*
 * Runs the train and its row of carriages. The owner's spawn count goes through a formula to give
 * the number of carriages; they are made when first needed, then kept and switched on and off.
 * Setting out shows the locomotive and lines the row up, each move lets the carriages trail one
 * another, going away hides them, and coming back sets the count again. Apart from that, the
 * centre's tourists make a random carriage unload when they are created and load when they are
 * destroyed.
 */
#include "tourists/tourists/Train.h"

#include "core/collections/ExList.h"
#include "engine/anim/Animator.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/object/Fields.h"
#include "engine/scene/BoxCollider.h"
#include "engine/system/Clock.h"
#include "presentation/effects/AudioController.h"
#include "presentation/effects/Effects.h"
#include "state/player/Player.h"
#include "tourists/tourists/Carriage.h"
#include "tourists/tourists/EntityTourist.h"
#include "tourists/tourists/EntityTouristController.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(Train, anim, animatorSpeedPerUnit, trainView, particles, disappearParticles, effecstArrival, CarriageCount,
       CarriageParent, CarriageFollowPoint, defaultCarriage, carriageSpacing)

static void PlayAll(const std::vector<Ref<ParticleSystem>>& systems) {
    for (ParticleSystem* system : systems)
        if (system) system->Play();
}

static void StopAll(const std::vector<Ref<ParticleSystem>>& systems) {
    for (ParticleSystem* system : systems)
        if (system) system->Stop();
}

// Null also when the owner is something other than a tourist centre, so callers check it.
EntityTouristController* Train::Owner() const { return dynamic_cast<EntityTouristController*>(Base::Owner()); }

// Both events tell of NPCs in general, so the handlers sort out the centre's own tourists through
// AnyCarriageFor.
void Train::Init(EntityBase* entity, EntityData&) {
    SetOwner(dynamic_cast<EntityTouristController*>(entity));
    if (!Owner()) return;
    EntityNPC::OnNPCCreate.AddOnce<&Train::OnTouristCreated>(this);
    EntityNPC::OnNPCDestroy.AddOnce<&Train::OnTouristDestroyed>(this);
}

void Train::OnWake() {
    Base::OnWake();
    if (trainView) trainView->SetActive(false);
    spacingLength = glm::length(carriageSpacing);
    SetCarriageCount(0, false);
    StopAll(particles);
}

// The carriages

Carriage* Train::CarriageAt(int index) const { return ExList::Get(carriages, index); }

// Reads where the carriage ahead stands now, so a row is lined up from the front. The first has
// none ahead and takes the follow point, or the train's own position without one. With a spacing
// of (1, 0, 0) and the one ahead at x = 5, the place is x = 6.
Vector3 Train::PlaceOf(int index) const {
    if (const Carriage* ahead = CarriageAt(index - 1)) return ahead->GetObject().Position() + carriageSpacing;
    return (CarriageFollowPoint ? *CarriageFollowPoint : GetObject()).Position();
}

Carriage* Train::MakeCarriage(int index) {
    if (!defaultCarriage) return nullptr;
    // Starts inactive, so that EnableCarriage sees a change when it first switches it on.
    Carriage& made = InstantiateInactive(*defaultCarriage, CarriageParent);
    made.GetObject().SetPosition(PlaceOf(index));
    made.GetObject().SetLocalScale(defaultCarriage->GetObject().LocalScale());
    for (BoxCollider* collider : made.GetObject().GetComponentsBelow<BoxCollider>(true)) {
        collider->SetEnabled(Available());
        Colliders.push_back(collider);
    }
    return &made;
}

// With the default formula, 7 tourists give 1 + Ceil(7/3) = 4 carriages; without an owner C is 0,
// which gives 1.
void Train::InitCarriages(bool animated) {
    double tourists = Owner() ? Owner()->SpawnCount.Value() : 0;
    SetCarriageCount(CarriageCount.EvaluateToInt({{"C", tourists}}), animated);
}

void Train::SetCarriageCount(int count, bool animated) {
    // No platform is longer, whatever a formula says.
    constexpr int mostCarriages = 50;
    count = std::clamp(count, 0, mostCarriages);
    // The list only grows: carriages beyond the count are hidden and used again later.
    if (std::ssize(carriages) < count) carriages.resize(size_t(count));
    for (int i = 0; i < count; ++i) {
        Ref<Carriage>& carriage = carriages[size_t(i)];
        if (!carriage) carriage = MakeCarriage(i);
        if (!carriage) continue;
        carriage->Index = i;
        carriage->Owner = this;
    }
    // An earlier animated change still under way would go on applying its old count.
    countRoutine.Stop();
    if (animated) StartRoutine(countRoutine, SetCountRoutine(count));
    else
        for (int i = int(carriages.size()); i-- > 0;) EnableCarriage(i, i < count, false);
}

bool Train::EnableCarriage(int index, bool enabled, bool playPuff) {
    Carriage* carriage = CarriageAt(index);
    if (!carriage) return false;
    SceneObject& object = carriage->GetObject();
    bool wasActive = object.IsActive();
    // Placed only when it appears; one that is already visible keeps its position.
    if (enabled && !wasActive) object.SetPosition(PlaceOf(index));
    object.SetActive(enabled);
    if (enabled) Available() ? carriage->Idle() : carriage->Moving();
    if (playPuff && wasActive != enabled) Effects::Play(object.Position());
    return wasActive != enabled;
}

// Waits only after a carriage that changed: going from 2 to 4 pauses twice, 0.66 seconds in all.
Routine Train::SetCountRoutine(int count) {
    constexpr float secondsBetween = 0.33f;
    for (int i = 0; i < std::ssize(carriages); ++i)
        if (EnableCarriage(i, i < count, true)) co_await Seconds(secondsBetween);
}

void Train::ResetCarriagePositions() {
    for (int i = 0; i < std::ssize(carriages); ++i)
        if (Carriage* carriage = CarriageAt(i)) carriage->GetObject().SetPosition(PlaceOf(i));
}

// Travelling

// From its old place, the carriages would be drawn across the whole town.
void Train::OnPathBegin(const PathData& data) {
    // A reversed path is travelled from position 1 back to 0.
    if (!data.Path.empty()) GetObject().SetPosition(data.GetAtPos(data.IsReversed ? 1 : 0));
    if (trainView) trainView->SetActive(true);
    Base::OnPathBegin(data);
}

Routine Train::StartPathPrepareRoutine(SharedPath) {
    PlayAll(particles);
    co_await Seconds(1);
    InitCarriages();
    // EnableCarriage leaves visible carriages where they were, so the whole row is moved to the
    // new start here.
    ResetCarriagePositions();
    co_await NextFrame();
    SetMoving(true);
}

void Train::SetMoving(bool moving) {
    if (anim) anim->SetBool("IsMoving", moving);
}

// Speed is in multiples of the animation's own pace: 0.1 units in 0.05 seconds is 2 units a
// second, which gives 2 at a pace of 1. It is capped at 3, and 0 when no time has passed.
void Train::OnMove(SceneObject& moved, Vector3 previous, Vector3 current, Quaternion rotation) {
    constexpr float fastest = 3;
    float seconds = Clock::Delta(), speed = 0;
    if (seconds > 0 && animatorSpeedPerUnit > 0)
        speed = std::min(glm::distance(previous, current) / seconds / animatorSpeedPerUnit, fastest);
    if (anim) anim->SetFloat("Speed", speed);
    Base::OnMove(moved, previous, current, rotation);

    for (int i = 0; i < std::ssize(carriages); ++i) {
        Carriage* carriage = CarriageAt(i);
        if (!carriage) continue;
        carriage->SetSpeed(speed);
        SceneObject& object = carriage->GetObject();
        if (!object.IsActive()) continue;
        const Carriage* ahead = CarriageAt(i - 1);
        if (!ahead) {
            object.SetPosition(PlaceOf(i));
            continue;
        }
        Vector3 way = ahead->GetObject().Position() - object.Position();
        float distance = glm::length(way);
        // Pulled straight towards the one ahead until just the spacing is left: at distance 4 and
        // spacing 1 it covers 1 - 1/4 of the way, 3 units. A nearer one stays put, which also
        // keeps a distance of zero out of the division.
        if (distance > spacingLength) object.SetPosition(object.Position() + way * (1 - spacingLength / distance));
    }
}

void Train::OnAway() {
    StopAll(particles);
    if (trainView) trainView->SetActive(false);
    PlayAll(disappearParticles);
    // The puffs are played here because the unanimated change below hides the carriages without
    // any.
    for (Carriage* carriage : carriages)
        if (carriage) Effects::Play(carriage->GetObject().Position());
    SetCarriageCount(0, false);
    SetMoving(false);
    EnableColliders(false);
}

void Train::OnReturn() {
    Base::OnReturn();
    StopAll(particles);
    InitCarriages();
    SetMoving(false);
    AudioController::Play("train");
    PlayAll(effecstArrival);
}

// Tourists and taps

Carriage* Train::AnyCarriageFor(const EntityNPC& npc) const {
    bool isOwn = dynamic_cast<const EntityTourist*>(&npc) && Owner() && npc.GetPlayer() == Owner()->GetPlayer();
    return isOwn ? ExList::GetRandom(carriages).Get() : nullptr;
}

void Train::OnTouristCreated(EntityNPC& npc) {
    if (Carriage* carriage = AnyCarriageFor(npc)) carriage->Unload();
}

void Train::OnTouristDestroyed(EntityNPC& npc) {
    if (Carriage* carriage = AnyCarriageFor(npc)) carriage->Load();
}

void Train::OnTap() {
    if (Available() && Owner() && Player::IsAtHome()) Owner()->Map()->OnObjectSelect();
}
