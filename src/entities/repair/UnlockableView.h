#pragma once

#include "core/data/SoundId.h"
#include "engine/scene/Component.h"
#include "state/entities/IEntityView.h"

class ModeSwitcher;

// Shows whether its entity, an IUnlockable, is locked (mode 0) or open (mode 1). A kind alone is shown open.
class UnlockableView : public Component, public IEntityView {
    OBJECT(UnlockableView, Component)
public:
    void Init(EntityBase* entity, EntityData& kind) override;

private:
    void OnOpened();

    Ref<ModeSwitcher> modeSwitcher;
    std::string openingEffect = "Puff";
    SoundId openingSound = "shining";

    Ref<EntityBase> owner;
};
