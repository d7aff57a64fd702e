/*
 * Each frame turns its object towards the target and sets its z scale to the distance, keeping x
 * and y.
 */
#include "presentation/behaviours/LookAtRealtime.h"

#include "engine/object/Fields.h"

FIELDS(LookAtRealtime, Target)

void LookAtRealtime::OnFrame() {
    if (!Target) return;
    SceneObject& object = GetObject();
    Vector3 way = Target->Position() - object.Position();
    object.SetRotation(LookRotation(way));
    object.SetLocalScale({Vector2(object.LocalScale()), glm::length(way)});
}
