/*
 * Treats lives as steps: ClearSteps sets their maximum, and the maximum less the lives left is the
 * index of the current step, which picks both the tool and the view's mode. AdvanceStage brings
 * the mode up to date after a lost life, at a script's request and when the view comes up. It
 * needs the ModeSwitcher, which is held from OnViewEnable to OnViewDisable.
 */
#include "entities/collectables/EntityComplexCollectable.h"

#include "core/time/Delay.h"
#include "engine/object/Fields.h"
#include "presentation/switching/ModeSwitcher.h"
#include "state/items/ItemData.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(EntityComplexCollectable::ClearStep, ItemRequired)
FIELDS(EntityComplexCollectable, ClearSteps, AutoAdvanceStages, isForcedHidden)

void EntityComplexCollectable::Init() {
    SetForcedHidden(isForcedHidden);
    SetLivesMax(uint8_t(ClearSteps.size()));
    Base::Init();
    if (auto* map = GetData<ComponentMapObjectData>()) map->SetDraggable(false);
    AutoDestroy = AutoAdvanceStages;
}

ItemData* EntityComplexCollectable::ItemRequired() const {
    // With three steps and two lives left the index is 1, the second step. With no lives left it
    // is 3, past the end, so no tool is asked for.
    const size_t step = size_t(StepIndex());
    if (step >= ClearSteps.size() || ClearSteps[step].ItemRequired.empty()) return nullptr;
    return ClearSteps[step].ItemRequired.front();
}

void EntityComplexCollectable::SetForcedHidden(bool value) {
    if (value == IsForcedHidden()) return;
    // The state goes first, because ViewObjectInstantiate reads it: a view asked for while still
    // BROKEN would come back as none.
    StateChange(value ? EntityState::BROKEN : EntityState::NONE);
    value ? ViewObjectDestroy() : void(ViewObjectCreate());
}

// The steps

void EntityComplexCollectable::CollectLivesChange() {
    Base::CollectLivesChange();
    if (liveModes && AutoAdvanceStages) AdvanceStage();
}

EntityState EntityComplexCollectable::OnStateChanged(EntityState asked) {
    if (asked != EntityState::UPGRADE && asked != EntityState::BUILD) return Base::OnStateChanged(asked);
    // Calls the base's version, since the own one would advance the stage a second time with
    // AutoAdvanceStages on.
    if (asked == EntityState::UPGRADE) Base::CollectLivesChange();
    AdvanceStage();
    return CurrentEntityState();
}

void EntityComplexCollectable::AdvanceStage() {
    constexpr float secondsToLook = 2;
    if (!liveModes) return;
    const int mode = StepIndex();
    if (Lives() == 0) OnLastStep(*this);
    if (!liveModes) return;  // whoever heard of it has removed the view
    if (Lives() == 0 && liveModes->Mode() == mode) DestroySelf();
    // The mode is captured by value, so a step done within the two seconds doesn't alter what this
    // call sets.
    Delay::CallIn({liveModes, [modes = liveModes, mode] { modes->SetMode(mode); }}, secondsToLook);
}

// The view

SceneObject* EntityComplexCollectable::ViewObjectInstantiate(EntityData& kind) {
    return IsForcedHidden() ? nullptr : Base::ViewObjectInstantiate(kind);
}

void EntityComplexCollectable::OnViewEnable() {
    Base::OnViewEnable();
    liveModes = GetViewComponentInChildren<ModeSwitcher>();
    AdvanceStage();
}

void EntityComplexCollectable::OnViewDisable() {
    Base::OnViewDisable();
    liveModes = nullptr;
}
