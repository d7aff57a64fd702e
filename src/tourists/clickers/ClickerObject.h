#pragma once

#include "core/data/SoundId.h"
#include "tourists/clickers/ClickerObjectBase.h"
#include "world/map/IClickable.h"

class ClickerArea;
class ClickerObjectInfo;
class PrefabGroup;

// A collectable. One of a group asks the manager, which pays and counts. One of no group, such as a present or a
// friend's gift, is collected without asking: its owner listens to OnCollectThis.
class ClickerObject : public ClickerObjectBase, public IClickable {
    OBJECT(ClickerObject, ClickerObjectBase)
public:
    // The enabled ones.
    static const std::vector<Ref<ClickerObject>>& Existing() { return existing; }

    static inline Event<ClickerObject&> OnSpawn, OnCollect;
    // Before OnCollect. It loses its subscribers when it goes back to its pool.
    Event<> OnCollectThis;

    SoundId soundOnCollect;
    bool ClickableForOtherPlayer = false;  // also on a friend's farm
    int defaultGroupIndex = 0;             // for one that no area has spawned

    // None unless an area has spawned it.
    Ref<ClickerObjectInfo> Info;
    Ref<ClickerArea> Area;
    Bounds SpawnArea;

    PrefabGroup* Group() const;

    using ClickerObjectBase::Init;
    void Init(PrefabGroup* ownGroup, ClickerObjectInfo* member, ClickerArea* area, const Bounds& box);
    // Whether or not it is clickable. A refusal leaves it as it is.
    bool Collect();
    void OnTap() override;

    void OnEnable() final { OnObjectEnabled(); }
    void OnDisable() final { OnObjectDisabled(); }
    void OnDespawned() override;

protected:
    void OnObjectCreated() override;
    virtual void OnObjectEnabled();
    virtual void OnObjectDisabled();

private:
    static inline std::vector<Ref<ClickerObject>> existing;

    Ref<PrefabGroup> group;
    struct {
        SoundId sound;
        bool forOtherPlayer = false;
        int groupIndex = 0;
    } wokeWith;
};
