/*
 * Keeps a list of models by the template they were made from, and shows one of them with its
 * animation running. Each showing first hides all models and stops the old animation, then finds
 * or makes the wanted one. Closing hides them but keeps the list, so the next opening can use them
 * again.
 */
#include "windows/parts/WindowWithMob.h"

#include "engine/object/Fields.h"
#include "state/entities/EntityData.h"
#include "town/units/MobPrefabPool.h"
#include "town/units/UnitAppearance.h"

FIELDS(WindowWithMob, mobEntityData, mobParent)

void WindowWithMob::OnOpen() { ShowMob(); }

void WindowWithMob::OnClose() { HideMobsPrefabs(); }

void WindowWithMob::ShowMob() {
    const SceneObject* prefab = mobEntityData ? mobEntityData->Prefab() : nullptr;
    if (!prefab || !mobParent) return;
    mobParent->SetActive(true);
    ShowMobsPrefab(*prefab);
}

void WindowWithMob::ShowMobsPrefab(const SceneObject& prefab) {
    // Has to come first: it also stops the routine that StartClickerAnim starts anew for the next
    // model.
    HideMobsPrefabs();
    // By the template itself: those that are written in place all have their base's name.
    auto made = std::ranges::find_if(allMobs, [&](const Mob& mob) { return mob.model && mob.prefab == &prefab; });
    // An entry whose model is gone isn't found above, so a new model is made and added.
    SceneObject& model = made == allMobs.end() ? SetMobsPrefab(prefab) : *made->model;
    model.SetActive(true);
    StartClickerAnim(model);
}

SceneObject& WindowWithMob::SetMobsPrefab(const SceneObject& prefab) {
    SceneObject& model = MobPrefabPool::InstantiateProcessed(prefab, mobParent);
    allMobs.push_back({&prefab, &model});
    return model;
}

void WindowWithMob::StartClickerAnim(SceneObject& model) {
    UnitAppearance::StartAnimationLoop(model.GetComponent<UnitAppearance>(), *this, mobAnimatorRoutine);
}

void WindowWithMob::HideMobsPrefabs() {
    for (const Mob& mob : allMobs)
        if (mob.model) mob.model->SetActive(false);
    mobAnimatorRoutine.Stop();
}
