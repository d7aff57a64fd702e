#pragma once

#include "state/entities/ComponentData.h"

// The components of a kind or of an entity, in authored order. Data writes each under its controller's key, with the
// members of its settings and of its data side by side:
//
//     "components": { "MAP": { "Size": [2, 2, 2], "Draggable": true }, "ANIM": {} }
class ComponentList {
public:
    template <class T> T* FindData() const {
        for (ComponentDataBase* component : components)
            if (T* found = dynamic_cast<T*>(component)) return found;
        return nullptr;
    }
    template <class T> T* FindSettings() const {
        for (ComponentDataBase* component : components)
            if (T* found = dynamic_cast<T*>(&component->Settings())) return found;
        return nullptr;
    }
    auto begin() const { return components.begin(); }
    auto end() const { return components.end(); }

    // A kind's
    void ReadData(const JsonValue& json, DataReader& reader);
    // A kind is shared, never copied: this throws.
    void CopyData(const ComponentList&, Cloner&);
    void BindTo(EntityData& kind);

    // An entity's
    void InstantiateFrom(const ComponentList& templates, EntityBase& entity);
    // None when no component has anything to save.
    JsonObject Serialize() const;
    void Deserialize(const JsonObject& json, const EntityBase& entity) const;

private:
    void ReadComponent(ComponentController& controller, const JsonValue& json, DataReader& reader);
    ComponentDataBase* FindByKey(std::string_view nameShort) const;

    std::vector<Owned<ComponentDataBase>> components;
    std::vector<Owned<ComponentSettings>> authoredSettings;
};
