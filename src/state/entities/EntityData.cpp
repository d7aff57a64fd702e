/*
 * Completes a kind once its fields are read: the behaviour falls back to EntityBase, an unnamed
 * view template takes the kind's name, and the components are bound to the kind.
 */
#include "state/entities/EntityData.h"

#include "engine/object/Fields.h"
#include "engine/scene/TemplateReader.h"
#include "state/entities/EntityBase.h"

FIELDS(EntityCategorySettings, Notification)
FIELDS(EntityData, IconGUI, level, behaviour, prefab, components)

// Kinds may name each other, so one can be asked for its behaviour before it has been read to its end.
EntityData::EntityData() : behaviour(Make<EntityBase>()) {}

void EntityData::ViewTemplate::ReadData(const JsonValue& json, DataReader& reader) {
    if (!json.IsObject()) return ReadInto(root, json, reader);
    root = &TemplateReader::CreateRoot("");
    TemplateReader().Read(*root, json);
}

void EntityData::OnLoaded() {
    // The data can have replaced the constructor's behaviour with none, and SerializedBahaviour
    // dereferences it without a check.
    if (!behaviour) behaviour = Make<EntityBase>();
    if (prefab.root && prefab.root->Name().empty()) prefab.root->SetName(Name());
    components.BindTo(*this);
}

const EntityBase& EntityData::SerializedBahaviour() const { return *behaviour; }
const TypeInfo& EntityData::GetBehaviour() const { return SerializedBahaviour().DynamicType(); }

Vector3 EntityData::Size() const {
    // The first component that gives a size wins, so their order counts.
    for (ComponentDataBase* component : components)
        if (auto size = component->KindSize()) return *size;
    return {};
}
