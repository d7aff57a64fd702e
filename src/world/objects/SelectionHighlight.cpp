/*
 * Shows one marker at a time through a routine. Each new request stops the running routine and
 * starts another, which fades the old marker out, waits until it is off, and then places and fades
 * in the new one. Taps on the map arrive through OnObjectClick, and the next press queues a hide
 * that waits for its conditions. Being shown means that the sprite's object is active, so a
 * fade-out has to end in SwitchOff or the waiting routine would never go on.
 */
#include "world/objects/SelectionHighlight.h"

#include "camera/GameCamera.h"
#include "camera/QueueConditionRestrictions.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"
#include "presentation/tweens/TweenAlpha.h"
#include "world/map/Map.h"

FIELDS(SelectionHighlight, highlight, sprite, alphaTweener, Scale, Offset, Padding)

static constexpr float FadeSeconds = 0.2f;

void SelectionHighlight::OnWake() {
    instance = this;
    // A blocked interface, as during a tutorial, is no reason for the marker to stay.
    queueConditions = Delay::Condition::Defaults;
    std::erase_if(queueConditions, [](auto& known) { return dynamic_cast<QueueConditionRestrictions*>(known.get()); });
    SwitchOff();
    Map::OnObjectClick.Add<&SelectionHighlight::SelectTransform>(this);
}

void SelectionHighlight::OnStart() { alphaTweener->duration = FadeSeconds; }

void SelectionHighlight::SelectTransform(IMapObject& object) {
    if (!Map::IsDragging()) ShowHighlight(object, object.IsDynamic());
}

void SelectionHighlight::ShowHighlight(IMapObject& object, bool doFollow) {
    ShowHighlight(object.GetSceneObject(), object.GetSize(true), doFollow);
}

void SelectionHighlight::ShowHighlight(SceneObject& target, Vector3 size, bool doFollow) {
    // A hide still queued from an earlier press would otherwise take the new marker away.
    Delay::RemoveFromQueue(this);
    GameCamera::OnPreClick.AddOnce<&SelectionHighlight::QueueHide>(this);
    StopAllRoutines();
    StartRoutine(ShowUnder(&target, size, doFollow));
}

void SelectionHighlight::ShowHighlight(Vector3 centre, Vector3 size) {
    StopAllRoutines();
    StartRoutine(ShowAt(centre, size));
}

void SelectionHighlight::QueueHide() {
    GameCamera::OnPreClick.Remove<&SelectionHighlight::QueueHide>(this);
    Delay::CallInQueue(this, {this, [this] { Hide(); }}, queueConditions);
}

void SelectionHighlight::Hide() {
    if (!IsShown()) return;
    alphaTweener->SetOnFinished(EventDelegate::Of<&SelectionHighlight::SwitchOff>(this));
    alphaTweener->PlayReverse();
}

void SelectionHighlight::EnableHighlight() {
    sprite->GetObject().SetActive(true);
    // Drops the SwitchOff that Hide has set, which would otherwise turn the marker off at the end
    // of the fade-in.
    alphaTweener->onFinished.Clear();
    alphaTweener->PlayForward();
}

Routine SelectionHighlight::FadeOut() {
    Hide();
    while (IsShown()) co_await NextFrame();
    co_await NextFrame();
}

Routine SelectionHighlight::ShowUnder(Ref<SceneObject> target, Vector3 size, bool doFollow) {
    co_await FadeOut();
    // The target can be destroyed during the frames that the fade takes.
    if (!target) co_return;
    Place(target->Position(), size);
    // Runs without doFollow as well, just to notice when the target is gone.
    while (target) {
        if (doFollow) highlight->SetPosition(target->Position() + Offset);
        co_await NextFrame();
    }
    // What was cleared away leaves no mark.
    Hide();
}

Routine SelectionHighlight::ShowAt(Vector3 centre, Vector3 size) {
    co_await FadeOut();
    Place(centre, size);
}

void SelectionHighlight::Place(Vector3 centre, Vector3 size) {
    EnableHighlight();
    // A footprint of 2 by 3 with a Scale of 1 and a Padding of 0.1 gives 2.1 by 3.1.
    sprite->SetSize(Padding + Vector2(size.x, size.z) * Scale);
    highlight->SetPosition(centre + Offset);
}

bool SelectionHighlight::IsShown() const { return sprite->GetObject().IsActiveInScene(); }

void SelectionHighlight::SwitchOff() { sprite->GetObject().SetActive(false); }
