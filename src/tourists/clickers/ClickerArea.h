#pragma once

#include "engine/scene/Spawned.h"

class ClickerManager;
class ClickerObject;
class ClickerObjectInfo;
class PrefabGroup;

// Places the objects of some template groups, one every few seconds, until it holds MaxCount of them.
class ClickerArea : public Component {
    OBJECT(ClickerArea, Component)
public:
    // In the world's coordinates.
    struct Box : Bounds {
        RECORD(Box)
    };

    // One template group, and where this area puts it: in one of the boxes; without any, on a free cell of the open
    // land, or without that flag anywhere on it.
    class ClickerGroup : public Object {
        OBJECT(ClickerGroup, Object)
    public:
        std::vector<Box> Colliders;
        bool SpawnOnVisiblePoint = false;
        int DisabledArea = -1;  // a map area that "anywhere" leaves out

        int GroupIndex() const { return groupIndex; }
        PrefabGroup* Group() const;
        void SetGroup(PrefabGroup* group);
        // A new choice each time; none when there is no place.
        std::optional<Bounds> GetCollider() const;

    private:
        friend class ClickerCatalogue;

        int groupIndex = -1;

        Ref<ClickerArea> owner;
        mutable Ref<PrefabGroup> cached;
    };

    struct ParsedInfo {
        Ref<ClickerGroup> Group;
        Ref<ClickerObjectInfo> Info;
    };

    int MaxCount = 5;
    std::vector<Owned<ClickerGroup>> Groups;

    // Known once that has woken.
    ClickerManager* Owner() const;
    // One that has none takes a free one.
    int Index();
    int Count() const;

    // From now on it serves that group too. It makes one attempt with it, or begins anew to fill up with all of them.
    void Activate(int groupIndex, bool singleAttempt);
    bool TrySpawn(ParsedInfo entry);
    // Its place is free.
    void Deactivate(const ClickerObject& object);
    // All go back to the pool at once; the filling goes on.
    void Clear();

private:
    friend class ClickerCatalogue;

    bool IsFull() const { return Count() >= MaxCount; }
    std::vector<ParsedInfo> EntriesOf(int groupIndex) const;
    void AddEntriesOf(int groupIndex);
    Routine Fill();
    Vector3 DrawPlace(const Bounds& box) const;

    int index = -1;

    Ref<ClickerManager> owner;
    std::vector<ParsedInfo> info;
    std::vector<Spawned<ClickerObject>> objects;
    RoutineHandle activationRoutine;
};
