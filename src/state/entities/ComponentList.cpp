/*
 * Builds a kind's components from data, copies them into entities, and saves and restores their
 * state by controller key. ReadData creates a settings and a data object for each key, and BindTo
 * then adds the kind. InstantiateFrom copies the data objects but only points to the settings,
 * which the kind's list goes on owning, so the kind must outlive its entities.
 */
#include "state/entities/ComponentList.h"

#include "engine/object/DataReader.h"
#include "engine/system/Log.h"
#include "state/entities/ComponentManager.h"
#include "state/entities/EntityBase.h"

void ComponentList::ReadData(const JsonValue& json, DataReader& reader) {
    if (!reader.Expect(json.IsObject(), json, "components by their keys")) return;
    for (const auto& [key, members] : json.AsObject()) {
        ComponentController* controller = ComponentManager::Instance().FindByKey(key);
        // An unknown key is reported and the loop goes on, so the components after it are still
        // read.
        if (!controller) reader.Error(members, Format("there is no component kind \"{0}\"", key));
        else if (reader.Expect(members.IsObject(), members, "the members of a component"))
            ReadComponent(*controller, members, reader);
    }
}

void ComponentList::ReadComponent(ComponentController& controller, const JsonValue& json, DataReader& reader) {
    auto& settings = *authoredSettings.emplace_back(controller.SettingsType().Create<ComponentSettings>());
    auto& data = *components.emplace_back(controller.DataType().Create<ComponentDataBase>());
    settings.owner = &controller;
    data.settings = &settings;

    // A member goes to the settings if they have a field of that name, otherwise to the data. A
    // name that both have reaches the settings only, and one that neither has is left to the
    // reading of the data.
    JsonObject ofSettings, ofData;
    for (const auto& [name, value] : json.AsObject())
        (settings.DynamicType().FindField(name) ? ofSettings : ofData).Set(name, value);
    reader.ReadObject(settings, ofSettings);
    reader.ReadObject(data, ofData);
}

void ComponentList::CopyData(const ComponentList&, Cloner&) {
    throw std::logic_error("An entity kind is shared, never copied");
}

void ComponentList::BindTo(EntityData& kind) {
    for (ComponentDataBase* component : components) component->kind = &kind;
}

void ComponentList::InstantiateFrom(const ComponentList& templates, EntityBase& entity) {
    components.reserve(templates.components.size());
    for (ComponentDataBase* original : templates) {
        ComponentDataBase& copy = *components.emplace_back(original->InstantiateForEntities());
        copy.kind = original->kind;
        copy.settings = original->settings;
        // Kind and settings can be used in OnCreate, but Entity() is still none.
        copy.OnCreate();
        copy.entity = &entity;
    }
}

JsonObject ComponentList::Serialize() const {
    // Null means that nothing is saved; the first component with something to save turns it into
    // an object.
    JsonObject json = nullptr;
    for (ComponentDataBase* component : components) {
        JsonObject saved = component->Serialize();
        if (!saved) continue;
        if (!json) json = JsonObject();
        json.Set(component->Owner().NameShort(), std::move(saved));
    }
    return json;
}

void ComponentList::Deserialize(const JsonObject& json, const EntityBase& entity) const {
    // Follows the order of the save, not that of the components. If a Deserialize destroys the
    // entity, the remaining ones are not called.
    for (const auto& [key, saved] : json) {
        ComponentDataBase* component = FindByKey(key);
        if (!component)
            Log::Info(Format("{0} has no component \"{1}\"; its saved state is ignored", entity.Name(), key));
        else if (saved.IsObject() && !entity.IsDestroyed()) component->Deserialize(saved.AsObject());
    }
}

ComponentDataBase* ComponentList::FindByKey(std::string_view nameShort) const {
    for (ComponentDataBase* component : components)
        if (component->Owner().NameShort() == nameShort) return component;
    return nullptr;
}
