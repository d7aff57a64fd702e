/*
 * Sets the mode when the view is bound and, for a locked building, waits for its OnRepaired to
 * switch over, play the effect and sound and pump the map object. A building found open isn't
 * listened to, so it plays no opening.
 */
#include "entities/repair/UnlockableView.h"

#include "engine/object/Fields.h"
#include "presentation/effects/AudioController.h"
#include "presentation/effects/Effects.h"
#include "presentation/switching/ModeSwitcher.h"
#include "state/entities/EntityBase.h"
#include "state/entities/IUnlockable.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(UnlockableView, modeSwitcher, openingEffect, openingSound)

void UnlockableView::Init(EntityBase* entity, EntityData&) {
    // Without a switcher nothing is subscribed, which is why OnOpened can use it unchecked.
    if (!modeSwitcher) return;
    owner = entity;
    auto* building = dynamic_cast<IUnlockable*>(entity);
    const bool isLocked = building && !building->IsRepaired();
    modeSwitcher->SetMode(isLocked ? 0 : 1);
    if (isLocked) building->OnRepaired.AddOnce<&UnlockableView::OnOpened>(this);
}

void UnlockableView::OnOpened() {
    modeSwitcher->SetMode(1);
    if (!openingEffect.empty()) Effects::Play(GetObject().Position(), openingEffect);
    AudioController::Play(openingSound);
    if (auto* onMap = owner->GetData<ComponentMapObjectData>()) onMap->Pump();
}
