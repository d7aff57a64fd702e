/*
 * Creates one controller for each class derived from ComponentController at the first call of
 * Instance, then reads the authored members of each. Lookups by type and by key search the same
 * list.
 */
#include "state/entities/ComponentManager.h"

#include "engine/object/Assets.h"
#include "engine/object/DataReader.h"
#include "engine/system/DataFiles.h"

ComponentManager& ComponentManager::Instance() {
    static Ref<ComponentManager> instance;
    if (!instance) {
        // Known before anything is read: a controller's data may name an entity kind, whose components lead back here.
        instance = &static_cast<ComponentManager&>(Assets::Keep(Make<ComponentManager>()));
        // All controllers must exist before the first is read, since that reading may look up
        // another one by its key.
        instance->CreateControllers();
        instance->ReadAuthored();
    }
    return *instance;
}

void ComponentManager::CreateControllers() {
    for (const TypeInfo* type : Types::DerivedFrom<ComponentController>()) {
        auto controller = type->Create<ComponentController>();
        // FindByKey stops at the first match, so a second controller with the same key could not
        // be reached through it.
        if (FindByKey(controller->NameShort()))
            throw std::logic_error(Format("Two component kinds have the key \"{0}\"", controller->NameShort()));
        controllers.push_back(std::move(controller));
    }
}

void ComponentManager::ReadAuthored() {
    DataReader reader;
    for (ComponentController* controller : controllers) {
        std::string path = Format("components/{0}.json", controller->DynamicType().name);
        // The file is optional: without one the controller is read from an empty object.
        reader.ReadObject(*controller, DataFiles::Exists(path) ? DataFiles::Read(path) : JsonObject());
    }
    reader.Finish();
}

ComponentController& ComponentManager::GetComponent(const TypeInfo& type) const {
    // Compares the exact class, so asking for a base class of a controller throws.
    for (ComponentController* controller : controllers)
        if (&controller->DynamicType() == &type) return *controller;
    throw std::logic_error(Format("{0} is no component kind", type.name));
}

ComponentController* ComponentManager::FindByKey(std::string_view nameShort) const {
    for (ComponentController* controller : controllers)
        if (controller->NameShort() == nameShort) return controller;
    return nullptr;
}
