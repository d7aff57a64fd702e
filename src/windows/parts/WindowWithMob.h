#pragma once

#include "ui/windows/EntityWindowBase.h"

class EntityData;

// A window in which a character stands. Each model is made once and reused, and one is seen at a time.
class WindowWithMob : public EntityWindowBase {
    OBJECT(WindowWithMob, EntityWindowBase)
public:
    // The model of mobEntityData; without one, nothing changes.
    void ShowMob();
    void ShowMobsPrefab(const SceneObject& prefab);
    void HideMobsPrefabs();

protected:
    void OnOpen() override;
    void OnClose() override;

    Ref<EntityData> mobEntityData;
    Ref<SceneObject> mobParent;

private:
    struct Mob {
        Ref<const SceneObject> prefab;
        Ref<SceneObject> model;
    };
    SceneObject& SetMobsPrefab(const SceneObject& prefab);
    void StartClickerAnim(SceneObject& model);

    std::vector<Mob> allMobs;
    RoutineHandle mobAnimatorRoutine;
};
