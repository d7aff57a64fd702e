/*
 * Hides its targets when enabled, reveals them in list order on Show, and raises OnFinish after
 * the last one.
 */
#include "presentation/appearance/BatchShower.h"

#include "engine/object/Fields.h"

FIELDS(BatchShower, Targets, Time, PausePer)

void BatchShower::OnLoaded() {
    if (Targets.empty()) Targets.assign(GetObject().Children().begin(), GetObject().Children().end());
}

void BatchShower::OnEnable() {
    for (SceneObject* target : Targets)
        if (target) target->SetActive(false);
}

Routine BatchShower::RevealAll() {
    int shown = 0;
    for (SceneObject* target : Targets) {
        if (!target) continue;
        Reveal(*target);
        // With 12 targets and groups of 5, it pauses after the 5th and the 10th, and the last two
        // are followed by OnFinish without a pause.
        if (++shown % std::max(PausePer, 1) == 0) co_await Seconds(Time);
    }
    OnFinish(*this);
}
