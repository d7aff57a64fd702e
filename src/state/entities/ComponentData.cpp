/*
 * Resolves a component's links to its settings, its entity and that entity's view, allowing for a
 * template that has no entity.
 */
#include "state/entities/ComponentData.h"

#include "engine/object/Fields.h"
#include "state/entities/EntityBase.h"

FIELDS(ComponentDataBase)

void ComponentDataBase::SetSettings(ComponentSettings& value) {
    // The typed Settings() of ComponentData casts without a check, so the settings of another
    // controller must not get in.
    if (&value.Owner() != &Owner()) throw std::logic_error(Format("{0} can't take {1}", LogName(), value.LogName()));
    settings = &value;
    OnSettingsChanged();
}

EntityView* ComponentDataBase::View() const { return entity ? entity->ViewObject() : nullptr; }

std::string ComponentDataBase::LogName() const {
    return entity ? Format("{0} of {1}", Object::LogName(), entity->LogName()) : Object::LogName();
}
