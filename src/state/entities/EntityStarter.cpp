/*
 * Entities pass through two queues. After a load they wait in awaitingView until ShowNext makes
 * their views and moves them to awaitingStart, which a single routine empties at the end of the
 * frame.
 */
#include "state/entities/EntityStarter.h"

#include "engine/system/Log.h"
#include "engine/system/Math.h"
#include "state/entities/PlayerEntities.h"

void EntityStarter::BeginLoad() {
    starting.Stop();
    awaitingView.clear();
    awaitingStart.clear();
    pace = 0;
    isLoading = true;
}

void EntityStarter::Add(EntityBase& entity) {
    if (isLoading) return awaitingView.push_back(&entity);
    awaitingStart.push_back(&entity);
    ScheduleStarts();
}

void EntityStarter::ShowNext(int atLeast) {
    // Fewer than the loading screen takes to fade, so that nobody watches a large farm fill up.
    constexpr int mostFrames = 20;
    // The pace doesn't fall while views wait: 450 give 23 a frame even if 5 are asked for, and are
    // through in 20 frames.
    pace = awaitingView.empty() ? 0 : std::max({pace, atLeast, CeilTo(double(awaitingView.size()) / mostFrames)});
    int count = pace;
    while (count > 0 && !awaitingView.empty()) {
        EntityBase* entity = awaitingView.front();
        awaitingView.pop_front();
        if (!entity) continue;
        --count;
        awaitingStart.push_back(entity);
        Guarded(entity, [&] { entity->ViewObjectCreate(); });
    }
    // A load without entities needs the routine too, as only that ends it.
    if (isLoading || !awaitingStart.empty()) ScheduleStarts();
}

void EntityStarter::ScheduleStarts() {
    if (!starting) list.StartRoutine(starting, StartAtEndOfFrame());
}

Routine EntityStarter::StartAtEndOfFrame() {
    co_await EndOfFrame();
    // A start may make more entities.
    for (size_t i = 0; i < awaitingStart.size(); ++i) {
        EntityBase* entity = awaitingStart[i];
        // One that is shown again comes by a second time and must not start twice.
        if (entity && !std::exchange(entity->hasStarted, true)) Guarded(entity, [&] { entity->Start(); });
    }
    awaitingStart.clear();
    // Reset before OnLoaded, so that entities made by its listeners can schedule another round.
    starting = {};

    if (!awaitingView.empty() || !std::exchange(isLoading, false)) co_return;
    if (std::string failures = PlayerEntities::OnLoaded.CallSafe(list); !failures.empty()) Log::Error(failures, &list);
}
