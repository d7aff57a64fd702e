/*
 * Switches its children off on waking and on again after the next load of a player. Release
 * unsubscribes first, so later loads don't wake them again.
 */
#include "services/plugins/PluginManager.h"

#include "engine/object/Fields.h"
#include "state/player/Player.h"

FIELDS(PluginManager)

void PluginManager::OnWake() {
    SetChildrenActive(false);
    Player::OnAfterLoaded.Add<&PluginManager::Release>(this);
}

void PluginManager::Release() {
    Player::OnAfterLoaded.Remove<&PluginManager::Release>(this);
    SetChildrenActive(true);
}

// A child that wakes may leave, or move elsewhere.
void PluginManager::SetChildrenActive(bool active) {
    // Copied as Refs, so the walk doesn't depend on a list that changes under it.
    const std::vector<Ref<SceneObject>> children(GetObject().Children().rbegin(), GetObject().Children().rend());
    for (SceneObject* child : children)
        if (child) child->SetActive(active);
}
