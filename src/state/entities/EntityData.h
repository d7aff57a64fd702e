#pragma once

#include "core/data/DatabaseEntry.h"
#include "core/language/StringLocale.h"
#include "state/entities/ComponentList.h"

class EntityDatabase;

class EntityCategorySettings : public DatabaseSettings {
    OBJECT(EntityCategorySettings, DatabaseSettings)
public:
    StringLocale Notification;  // the reminder of finished work; without one none is sent
};

// A kind of entity; its name is also its text key. All that it has to say is its file in data/tables/entities/:
//
//     { "id": 901, "icon": "bread", "level": 2,
//       "behaviour": { "is": "EntityProducer", "ExtraDropChance": 0.1 },  // or only the class; EntityBase without one
//       "prefab": "entities/Bakery",                                      // or a template written in place
//       "components": { "MAP": { "Size": [2, 2, 2] }, "JOB": { "RecipeList": [ … ] }, "ANIM": {} } }
class EntityData : public DatabaseEntryOf<EntityDatabase, EntityData, EntityCategorySettings> {
    OBJECT(EntityData, DatabaseEntry)
public:
    EntityData();

    Ref<Sprite> IconGUI;
    int level = 1;

    // The template of its view, and its portrait; none for a kind that is never seen.
    SceneObject* Prefab() const { return prefab.root; }
    // Zero when no component gives it one.
    Vector3 Size() const;

    // What its entities are copies of, and the class of that.
    const EntityBase& SerializedBahaviour() const;
    const TypeInfo& GetBehaviour() const;
    // Derived classes and interfaces count.
    template <class T> bool BehavesAs() const { return GetBehaviour().IsA<T>(); }

    // The authored template, of which each entity has its own copy. None without that component.
    template <class T> T* GetData() const { return components.FindData<T>(); }
    template <class T> T* GetSettings() const { return components.FindSettings<T>(); }
    const ComponentList& Components() const { return components; }

    bool IsNameLocalized() const override { return true; }
    void OnLoaded() override;

private:
    struct ViewTemplate {
        void ReadData(const JsonValue& json, DataReader& reader);
        Ref<SceneObject> root;
    };

    Owned<EntityBase> behaviour;
    ViewTemplate prefab;
    ComponentList components;
};
