#pragma once

#include "engine/object/Listening.h"
#include "engine/scene/Component.h"
#include "state/entities/IEntityView.h"

namespace Engine {
class SpriteRenderer;
}
class IMapObject;

// For the view of what may stand on locked land: it is dark there, until the area opens or it is picked up.
class AreaShadow : public Component, public IEntityView {
    OBJECT(AreaShadow, Component)
public:
    static constexpr Color ColorShadow{0.65f, 0.65f, 0.65f};

    // When data names none: all from its object down.
    std::vector<Ref<SpriteRenderer>> Targets;

    void Init(EntityBase* entity, EntityData& kind) override;
    void OnUnlocked(bool unlocked);

private:
    void OnPickUp(IMapObject* object);
    void Lighten();
    void Paint(Color color);

    bool isDark = false;
    Listening heard{this};  // while it is
};
