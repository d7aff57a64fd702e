/*
 * Runs shows of fireworks that share one pool of objects. Play finds the instance and opens it;
 * Open shows the object and starts a routine that lights the fireworks in turn, waits until they
 * have burnt and clears up. Shows may overlap, and showsRunning tells which of them is the last
 * and so has to hide everything.
 */
#include "windows/parts/FestivalFireworks.h"

#include "engine/object/Fields.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Log.h"
#include "engine/system/Random.h"
#include "engine/ui/Frame.h"
#include "state/entities/PlayerEntities.h"
#include "ui/windows/GUIManager.h"

FIELDS(FestivalFireworks, fireworkPrefab, fireworkCount)

// It is hidden until its first show, and so may not have woken.
FestivalFireworks* FestivalFireworks::Instance() {
    if (!instance && GUIManager::Instance())
        instance = GUIManager::Instance()->GetObject().GetComponentBelow<FestivalFireworks>(true);
    return instance;
}

void FestivalFireworks::Play() {
    // Instance() also fills the static reference, which is why it can be used directly after the
    // check.
    if (Instance()) instance->Open();
    else Log::Error("Fireworks is null");
}

void FestivalFireworks::OnWake() {
    if (!instance) instance = this;
}

bool FestivalFireworks::TryOpen() const {
    constexpr double quietSeconds = 5;
    const PlayerEntities* entities = PlayerEntities::Active();
    return Scenes::SecondsSinceLoad() >= quietSeconds && !(entities && entities->IsLoading());
}

void FestivalFireworks::Open() {
    // MakeFirework picks from this list and needs at least one entry.
    if (!TryOpen() || fireworkPrefab.empty()) return;
    GetObject().SetActive(true);
    StartRoutine(Show());
}

void FestivalFireworks::Close() { GetObject().SetActive(false); }

void FestivalFireworks::OnDisable() {
    // Routines end with the hidden object and don't reach their own countdown, so the count is set
    // back here; otherwise no later show would take itself for the last.
    showsRunning = 0;
    HideFireworks();
}

void FestivalFireworks::HideFireworks() {
    for (SceneObject* firework : fireworks)
        if (firework) firework->SetActive(false);
}

Vector2 FestivalFireworks::NewFireworkTransform() {
    return fireworkTransform = {Random::Range(-450, 450), Random::Range(-250, 250)};
}

SceneObject& FestivalFireworks::MakeFirework() {
    const int chosen = Random::Range(0, int(fireworkPrefab.size()));
    SceneObject& firework = InstantiateInactive(*fireworkPrefab[size_t(chosen)], &GetObject());
    fireworks.push_back(&firework);
    return firework;
}

// Hidden first, so that one that another show has lit begins anew.
void FestivalFireworks::Launch(SceneObject& firework) {
    firework.SetActive(false);
    Frame::Of(firework).SetAnchoredPosition(NewFireworkTransform());
    firework.SetActive(true);
}

Routine FestivalFireworks::Show() {
    constexpr float gapSeconds = 0.2f, burnSeconds = 5;
    ++showsRunning;
    // Settled once for the whole show: it either makes every firework it lights or lights again
    // all that exist. Ten of them take 2 seconds to launch, and with the 5 of burning the clearing
    // starts after 7.
    const bool isComplete = int(fireworks.size()) >= fireworkCount;
    const size_t count = isComplete ? fireworks.size() : size_t(fireworkCount);
    for (size_t i = 0; i < count; ++i) {
        Launch(isComplete ? *fireworks[i] : MakeFirework());
        co_await Seconds(gapSeconds);
    }
    co_await Seconds(burnSeconds);

    // The last show clears up for all, unless another begins meanwhile.
    if (--showsRunning > 0) co_return;
    // One is hidden per frame. A show that begins during the wait raises the count, and this one
    // then leaves the rest to it.
    for (size_t i = 0; i < fireworks.size(); ++i) {
        fireworks[i]->SetActive(false);
        co_await NextFrame();
        if (showsRunning > 0) co_return;
    }
    Close();
}
