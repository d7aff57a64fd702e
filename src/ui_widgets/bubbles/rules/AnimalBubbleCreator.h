#pragma once

#include "engine/object/Listening.h"
#include "engine/scene/Component.h"

class EntityBase;
class EntityView;
class Player;

// While it is active, gives each yard that is shown the bubble that visits its animals.
class AnimalBubbleCreator : public Component {
    OBJECT(AnimalBubbleCreator, Component)
public:
    static void Create(EntityBase& entity);

    void OnEnable() override;
    void OnDisable() override;

private:
    void OnEntityVisibility(EntityView& view, bool visible);
    void OnBeforeLoad(Player&, bool) { yards.clear(); }

    // The object ids of those whose present view has its bubble.
    static inline std::set<uint64_t> yards;

    Listening heard{this};
};
