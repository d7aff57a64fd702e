/*
 * Puts a copy of a single template into the container, passes its animator events on, and takes it
 * down again. Resize replaces whatever stands, CompleteTent and FinishTent drive the copy through
 * its states, and FinishTent leaves the removal to a delayed Clean.
 */
#include "entities/construction/tent/TentSpawner.h"

#include "core/time/Delay.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "entities/construction/tent/TentViewController.h"
#include "ui_widgets/switches/AnimatorEventReciever.h"

namespace Tent {

FIELDS(TentSpawner, tentPrefab, tentContainer, size)

AnimatorEventReciever* TentSpawner::EventReciever() const {
    return currentPrefabClone ? currentPrefabClone->EventReceiver() : nullptr;
}

void TentSpawner::Resize() {
    // Comes before the checks, so after a logged error no old tent is left in the container.
    Clean();
    if (!tentContainer || !tentPrefab || !tentPrefab->EventReceiver())
        return Log::Error("A tent needs a container, and a template with an event receiver", this);
    currentPrefabClone = &Instantiate(*tentPrefab, tentContainer.Get());
    // Subscribed before Init, so that an event raised while the tent is being set up is relayed
    // too.
    EventReciever()->onEvent.Add<&TentSpawner::Relay>(this);
    currentPrefabClone->Init(size);
}

void TentSpawner::CompleteTent() {
    if (currentPrefabClone) currentPrefabClone->IsComplete(true);
}

void TentSpawner::FinishTent() {
    if (!currentPrefabClone) return;
    currentPrefabClone->IsFinished();
    // The call is that tent's, so one that is put up meanwhile stays.
    auto clean = [spawner = Ref(this)] {
        if (spawner) spawner->Clean();
    };
    Delay::CallIn({currentPrefabClone.Get(), clean}, TentShape::OpeningSeconds);
}

void TentSpawner::Clean() {
    if (tentContainer) TentShape::TakeDownAllIn(*tentContainer);
}

}
