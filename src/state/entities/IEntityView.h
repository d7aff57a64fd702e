#pragma once

class EntityBase;
class EntityData;

// For parts anywhere in an entity's view. A view of a kind alone, such as a portrait, has no entity.
class IEntityView {
public:
    // First to last, once the view is active and the entity's components know it.
    virtual void Init(EntityBase* entity, EntityData& kind) = 0;

protected:
    ~IEntityView() = default;
};

class IEarlyEntityView {
public:
    // Last to first, before the view is activated.
    virtual void InitEarly(EntityBase* entity, EntityData& kind) = 0;

protected:
    ~IEarlyEntityView() = default;
};
