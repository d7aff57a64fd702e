#pragma once

#include "engine/system/Json.h"
#include "state/entities/ComponentSettings.h"
#include "state/entities/EntityState.h"
#include "state/entities/EntityView.h"

// A component's state in one entity. The kind holds one as a template, and each entity gets a deep copy of its FIELDS:
// hold recipes and the like as records or Owned, since a Ref stays shared.
//
// When its entity is destroyed it hears OnDestroy and is updated no more, but stays readable until the end of the
// frame: it may be in the middle of the event that caused it.
class ComponentDataBase : public Object {
    OBJECT(ComponentDataBase, Object)
public:
    // None in a kind's template.
    EntityBase* Entity() const { return entity; }
    // The kind that authored it.
    EntityData& GetEntityData() const { return *kind; }
    ComponentController& Owner() const { return settings->Owner(); }
    ComponentSettings& Settings() const { return *settings; }
    // Those of another kind, for the same controller.
    void SetSettings(ComponentSettings& value);

    EntityView* View() const;
    // On the view or below it.
    template <class T> T* GetComponent() const {
        return View() ? View()->GetObject().GetComponentBelow<T>(true) : nullptr;
    }

    // The component that gives its kind a size answers.
    virtual std::optional<Vector3> KindSize() const { return {}; }

    // The copy is made, and not yet bound to its entity.
    virtual void OnCreate() {}
    // All components of the entity exist; its own Init and its saved state come later.
    virtual void OnInit() {}
    virtual void OnSettingsChanged() {}
    // Once a second; after a long frame, once with all the seconds that have passed.
    virtual void UpdateSecond(int /*seconds*/) {}
    virtual void OnViewEnable(EntityView& /*view*/) {}
    virtual void OnViewDisable() {}
    virtual void OnStateChanged(EntityState /*state*/) {}
    virtual void OnDestroy() {}

    // None leaves the component out of the save, and Deserialize is then not called.
    virtual JsonObject Serialize() { return nullptr; }
    virtual void Deserialize(const JsonObject& /*json*/) {}

    std::string LogName() const override;

protected:
    virtual Owned<ComponentDataBase> InstantiateForEntities() const { return Clone(*this); }

private:
    friend class ComponentList;
    friend class ComponentUpdater;

    // Who doesn't override it is not called a second time.
    virtual void UpdateFrame() { needsFrames = false; }

    EntityBase* entity = nullptr;
    EntityData* kind = nullptr;
    ComponentSettings* settings = nullptr;
    bool needsFrames = true;
};

// The base to derive from; ComponentController tells how the three classes of a component kind go together.
template <class TComponent, class TSettings = ComponentSettings> class ComponentData : public ComponentDataBase {
public:
    TComponent& Owner() const { return static_cast<TComponent&>(ComponentDataBase::Owner()); }
    TSettings& Settings() const { return static_cast<TSettings&>(ComponentDataBase::Settings()); }
};
