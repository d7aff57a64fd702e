#pragma once

#include "engine/scene/Component.h"
#include "state/entities/EntityState.h"
#include "state/entities/IEntityView.h"

class ModeSwitcher;

// Switches a part of an entity's view to the mode that is named as the entity's new state: "BROKEN".
class EntityStateViewController : public Component, public IEntityView {
    OBJECT(EntityStateViewController, Component)
public:
    void Init(EntityBase* entity, EntityData& kind) override;
    bool ErrorModeSwitcher() const { return !_modeSwitcher; }

private:
    void OnStateChange(EntityBase& entity, EntityState state);

    Ref<ModeSwitcher> _modeSwitcher;
    bool useDefaultMode = true;  // a state without a mode shows mode 0

    Ref<EntityBase> owner;
};
