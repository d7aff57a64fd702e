/*
 * Follows an entity's state changes and shows the mode of the same name, or mode 0 where that is
 * allowed.
 */
#include "ui_widgets/switches/EntityStateViewController.h"

#include "engine/object/Fields.h"
#include "presentation/switching/ModeSwitcher.h"
#include "state/entities/EntityBase.h"

FIELDS(EntityStateViewController, _modeSwitcher, useDefaultMode)

void EntityStateViewController::Init(EntityBase* entity, EntityData&) {
    if (!entity) return;
    owner = entity;
    entity->OnStateChangedEvent.AddOnce<&EntityStateViewController::OnStateChange>(this);
}

void EntityStateViewController::OnStateChange(EntityBase& entity, EntityState state) {
    // After an Init with another entity the former one may still call, and its changes are dropped
    // here.
    if (owner != &entity || ErrorModeSwitcher()) return;
    if (!_modeSwitcher->SetMode(ToText(state)) && useDefaultMode) _modeSwitcher->SetMode(0);
}
