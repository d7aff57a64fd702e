/*
 * Gathers the objects that one caller allows: those of the first source as they are, and from the
 * second the current objects of its getters. Each reading replaces the getters that are listened
 * to.
 */
#include "camera/Permissions.h"

#include "core/IObjectGetter.h"
#include "engine/scene/SceneObject.h"

Permissions::Permissions(InputRestrictions::Restrictions lifted, InputRestrictions::ObjectSource objects,
                         InputRestrictions::GetterSource getters)
    : lifted(lifted), allowedStatic(std::move(objects)), allowedDynamic(std::move(getters)) {}

InputRestrictions::Objects Permissions::Allowed() {
    InputRestrictions::Objects allowed;
    if (allowedStatic) allowed = allowedStatic();
    if (allowedDynamic) Subscribe();
    for (IObjectGetter* getter : subscribeTargets)
        if (SceneObject* object = getter ? getter->GetGameObject() : nullptr) allowed.push_back(object);
    return allowed;
}

void Permissions::Subscribe() {
    // Must come before the list is overwritten, since the old getters could no longer be reached
    // to stop listening to them.
    Unsubscribe();
    subscribeTargets = allowedDynamic();
    for (IObjectGetter* getter : subscribeTargets)
        if (getter) getter->OnGameObjectChanged.AddOnce<&Permissions::CallUpdate>(this);
}

void Permissions::Unsubscribe() {
    for (IObjectGetter* getter : subscribeTargets)
        if (getter) getter->OnGameObjectChanged.Remove<&Permissions::CallUpdate>(this);
}
