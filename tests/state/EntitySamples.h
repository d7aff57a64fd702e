// A behaviour, a component kind and a view part that tell what happens to them.
#pragma once

#include "state/entities/ComponentController.h"
#include "state/entities/EntityBase.h"
#include "state/items/Item.h"

namespace samples {

// Being inline, it is one list for all files that include this header. It keeps growing until a
// test clears it.
inline std::vector<std::string> story;
// Runs at every line of the story: the place to interfere.
inline std::function<void(const std::string& line, EntityBase& entity)> onLine;

inline void Tell(const std::string& line, EntityBase& entity) {
    story.push_back(line);
    // The listener runs from a copy, so it may replace or clear onLine while it is being called.
    // It already finds its line in the story.
    if (auto listener = onLine) listener(line, entity);
}

class ComponentOven : public ComponentController {
    OBJECT(ComponentOven, ComponentController)
public:
    ComponentOven() : ComponentController("OVEN", "Oven") {}
    std::string fuel;
};

class ComponentOvenSettings : public ComponentSettings {
    OBJECT(ComponentOvenSettings, ComponentSettings)
public:
    int heat = 0;
};

class Recipe : public Object {
    OBJECT(Recipe, Object)
public:
    Item product;
};

// Adds no field, so it differs from its base by type alone when a list of recipes holds both.
class SecretRecipe : public Recipe {
    OBJECT(SecretRecipe, Recipe)
};

class ComponentOvenData : public ComponentData<ComponentOven, ComponentOvenSettings> {
    OBJECT(ComponentOvenData, ComponentData)
public:
    std::vector<Owned<Recipe>> recipes;
    // Serialize writes just the loaves; frames and seconds record the update calls.
    int loaves = 0, frames = 0;
    std::vector<int> seconds;

    std::optional<Vector3> KindSize() const override { return Vector3(2, 1, 3); }
    void OnInit() override { Tell("oven.Init", *Entity()); }
    void OnSettingsChanged() override { Tell("oven.Settings", *Entity()); }
    // Counted and not told, so the story does not gain a line with every frame.
    void UpdateFrame() override { ++frames; }
    void UpdateSecond(int passed) override {
        seconds.push_back(passed);
        Tell("oven.Second", *Entity());
    }
    void OnViewEnable(EntityView&) override { Tell("oven.ViewEnable", *Entity()); }
    void OnViewDisable() override { Tell("oven.ViewDisable", *Entity()); }
    void OnStateChanged(EntityState state) override { Tell("oven." + ToText(state), *Entity()); }
    void OnDestroy() override { Tell("oven.Destroy", *Entity()); }
    // A negative number makes saving fail on purpose. Zero loaves write nothing, which Deserialize
    // reads back as 0, while 3 loaves write 3 under n.
    JsonObject Serialize() override {
        if (loaves < 0) throw std::logic_error("Negative loaves");
        return loaves ? JsonObject{{"n", loaves}} : nullptr;
    }
    void Deserialize(const JsonObject& json) override {
        loaves = json.Get("n", 0);
        Tell("oven.Read", *Entity());
    }
};

class EntityBakery : public EntityBase {
    OBJECT(EntityBakery, EntityBase)
public:
    std::string sign;

    void AfterDeserialize(const JsonObject&) override { Tell("AfterRead", *this); }

private:
    void Init() override { Tell("Init", *this); }
    // Tells first, so whatever the base class sets off while starting comes after this line.
    void Start() override {
        Tell("Start", *this);
        EntityBase::Start();
    }
    void OnDestroy(bool isClearing) override { Tell(isClearing ? "Clear" : "Destroy", *this); }
    // NONE is turned into IDLE, so a story line from a change to NONE ends in the state taken, not
    // the one asked for.
    EntityState OnStateChanged(EntityState asked) override {
        return asked == EntityState::NONE ? EntityState::IDLE : asked;
    }
    void OnAfterStateChanged(EntityState previous, EntityState taken) override {
        Tell(Format("{0}>{1}", previous, taken), *this);
    }
    // A view that is enabled outside initialisation leaves a different line, so comparing the
    // story reveals the wrong order.
    void OnViewEnable() override { Tell(IsInitializing() ? "ViewEnable" : "ViewEnable out of turn", *this); }
    void OnViewDisable() override { Tell("ViewDisable", *this); }
};

class Chimney : public Component, public IEntityView, public IEarlyEntityView {
    OBJECT(Chimney, Component)
public:
    // The early call is expected while the object is still inactive in the scene; if it is active,
    // the line says so.
    void InitEarly(EntityBase* entity, EntityData&) override {
        Tell(GetObject().Name() + (GetObject().IsActiveInScene() ? ".Early, but awake" : ".Early"), *entity);
    }
    void Init(EntityBase* entity, EntityData&) override { Tell(GetObject().Name() + ".Init", *entity); }
};

}
