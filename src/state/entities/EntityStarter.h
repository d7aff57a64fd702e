#pragma once

#include "engine/object/Routine.h"

class EntityBase;
class PlayerEntities;

// Brings one player's entities to life. One made in play starts at the end of its frame. After a load they get their
// views a few a frame, so that no frame is long, and each starts at the end of its own.
class EntityStarter {
public:
    explicit EntityStarter(PlayerEntities& list) : list(list) {}

    void BeginLoad();
    bool IsLoading() const { return isLoading; }
    void Add(EntityBase& entity);
    void ShowAgainLater(EntityBase& entity) { awaitingView.push_back(&entity); }
    // More than that many where the farm is large.
    void ShowNext(int atLeast);

private:
    void ScheduleStarts();
    Routine StartAtEndOfFrame();

    PlayerEntities& list;
    std::deque<Ref<EntityBase>> awaitingView;
    std::vector<Ref<EntityBase>> awaitingStart;
    RoutineHandle starting;
    int pace = 0;  // views a frame
    bool isLoading = false;
};
