/*
 * Measures rubbing by how often the finger comes onto a part. Rub finds the nearest part and
 * MakeSwap swipes it while releasing the others, so a part counts again only after the finger has
 * left it. The counts clean nothing by themselves: CheckClean compares them with needSwap, marks
 * the parts and tells whether enough are clean or the attempts are used up.
 */
#include "entities/collectables/SwipeCleanTarget.h"

#include "camera/GroundGeometry.h"
#include "engine/anim/Animator.h"
#include "engine/draw/Camera.h"
#include "engine/object/Fields.h"
#include "engine/scene/BoxCollider.h"
#include "engine/system/Screen.h"
#include "engine/ui/GraphicRaycaster.h"
#include "world/map/LayersManager.h"

FIELDS(CleanableTarget, collider, animator)
FIELDS(SwipeCleanTarget, targets, needSwap, needPercent, attemptsBeforePass)

SceneObject* CleanableTarget::GetGameObject() const { return collider ? &collider->GetObject() : nullptr; }

void CleanableTarget::Swipe() {
    if (std::exchange(touch, true)) return;
    ++numswap;
    if (animator) animator->SetTrigger("Swipe");
}

void CleanableTarget::SetIsCleared(bool value) {
    if (std::exchange(isCleared, value) == value) return;
    if (animator) animator->SetBool("isCleared", value);
    if (collider) collider->SetEnabled(!value);
}

void SwipeCleanTarget::OnWake() {
    for (CleanableTarget& part : targets) {
        SceneObject* object = part.GetGameObject();
        if (!object) continue;
        object->SetLayer(LayersManager::clickableLayer);
        if (!part.animator) part.animator = object->GetComponent<Animator>();
    }
}

void SwipeCleanTarget::SetIsCleaning(bool value) {
    if (!value) ++attempts;
    isCleaning = value;
}

// The nearest that isn't clean. They may be smaller than the finger.
const SceneObject* SwipeCleanTarget::PartUnder(Vector2 finger) const {
    const Camera* camera = GroundGeometry::GetCamera();
    if (!camera) return nullptr;
    // The camera shows twice orthographicSize in height: 1000 pixels at size 5 make 100 pixels a
    // unit.
    const float pixelsPerUnit = float(Screen::Size().y) / (2 * camera->orthographicSize);
    const SceneObject* nearest = nullptr;
    float least = INFINITY;
    for (const CleanableTarget& part : targets) {
        if (part.IsCleared() || !part.collider) continue;
        const float distance = glm::distance(Vector2(camera->WorldToScreen(part.GetGameObject()->Position())), finger);
        // Half the wider of finger and collider. At 100 pixels a unit, a collider 0.3 wide covers
        // 30 pixels; a finger of 80 raises the reach from 15 to 40.
        const float reach = std::max(GraphicRaycaster::FingerSize(), part.collider->size.x * pixelsPerUnit) / 2;
        if (distance > reach || distance >= least) continue;
        nearest = part.GetGameObject();
        least = distance;
    }
    return nearest;
}

void SwipeCleanTarget::MakeSwap(const SceneObject* object) {
    // Goes through all parts even when nothing is under the finger, so that they are released. The
    // null check keeps parts without a collider, whose object is none too, from matching.
    for (CleanableTarget& part : targets) object&& part.GetGameObject() == object ? part.Swipe() : part.Leave();
}

bool SwipeCleanTarget::CheckCleanTarget(CleanableTarget& target) const {
    target.SetIsCleared(target.numswap >= needSwap);
    return target.IsCleared();
}

bool SwipeCleanTarget::CheckClean() {
    // Rounded up: half of 5 parts means 3. Without parts the loop doesn't run, and the attempts
    // alone decide.
    int need = CeilTo(needPercent * float(targets.size()));
    for (CleanableTarget& part : targets) {
        need -= CheckCleanTarget(part);
        if (need <= 0) return true;
    }
    return IsPassedByAttempts();
}
