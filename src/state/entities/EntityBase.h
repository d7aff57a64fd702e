#pragma once

#include "core/IObjectGetter.h"
#include "core/IPositionDefine.h"
#include "core/ISizeDefine.h"
#include "state/entities/ComponentList.h"
#include "state/entities/EntityID.h"

class Player;
class PlayerEntities;
struct EntityPlacement;

// One thing on a player's map, whether it is seen or not. A derived class is a behaviour: an entity kind names it and
// authors its FIELDS, and each entity is a copy of that.
//
// Its life: Init, then Deserialize and AfterDeserialize (loaded) or OnBuild (bought), then Start, at last OnDestroy.
// Any event may destroy it. References to it are null from then on, but it and its components stay readable until the
// end of the frame, and what is still asked of it does no harm.
class EntityBase : public Object, public IPositionDefine, public ISizeDefine, public IObjectGetter {
    OBJECT(EntityBase, Object)
public:
    // It is seen from its Start on, at the end of the frame, or from ViewObjectCreate. Id 0 takes a fresh one; without
    // a list it is the active player's. None for no kind, and when it did not survive its creation.
    static EntityBase* Create(EntityData* kind, Vector3 worldPosition, EntityID id = 0, PlayerEntities* list = nullptr);
    // Clearing: the whole list goes, as before a load. A view that is not removed stays in the scene on its own.
    void Destroy(bool isClearing = false, bool removeView = true);

    // Listeners of OnEntityCreate see a loaded entity before its record is read.
    static inline Event<EntityBase&> OnEntityInit, OnEntityCreate, OnEntityDataChanged, OnTemporaryFlagChanged;
    // With the clearing flag; the entity has left its list and still has its view.
    static inline Event<EntityBase&, bool> OnEntityDestroy;
    Event<bool> OnThisEntityDestroy;

    EntityID ID() const { return id; }
    // Authored in the scene; Defaults tells how, and is none for all others.
    bool IsDefault() const { return EntityIDs::IsAuthored(id); }
    const EntityPlacement* Defaults() const;
    Player* GetPlayer() const { return player; }
    PlayerEntities* Controller() const;

    // The kind that it stands for and is listed under: its own, unless another was set. Its own is the one saved.
    EntityData& GetEntityData() const { return overrideKind ? *overrideKind : *ownKind; }
    EntityData& OwnEntityData() const { return *ownKind; }
    void SetEntityData(EntityData* kind);
    const std::string& Name() const;
    std::string LogName() const override;

    template <class T> T* GetData() const { return components.FindData<T>(); }
    template <class T> T* GetSettings() const { return components.FindSettings<T>(); }

    // Not saved. Its view stands inside the parent's, and goes when that goes.
    EntityBase* Parent() const { return parent; }
    void SetParent(EntityBase* value);

    // A temporary entity is never saved.
    bool IsTemporary() const { return isTemporary; }
    void SetTemporary(bool value);

    // Ends with the entity. What belongs to the view runs on ViewObject().
    RoutineHandle StartRoutine(Routine routine);
    void StartRoutine(RoutineHandle& slot, Routine routine);

    // State

    EntityState CurrentEntityState() const { return state; }
    // Tells everybody, also when the state stays the same.
    void StateChange(EntityState asked);
    void StateReset() { StateChange(EntityState::NONE); }
    Event<EntityBase&, EntityState> OnStateChangedEvent;

    // Saving

    // None when there is nothing to save. Derived classes add their keys to the base's answer.
    virtual JsonObject Serialize();
    virtual void Deserialize(const JsonObject& json);
    // All loaded entities exist and have been read.
    virtual void AfterDeserialize(const JsonObject& /*json*/) {}
    // Newly built, not loaded.
    virtual void OnBuild() {}
    // The record last read or written, or whatever was put here.
    const JsonObject& JSONData() const { return jsonData; }
    void SetJSONData(JsonObject value) { jsonData = std::move(value); }

    // View

    // The one that exists, else a new one; none when it is vetoed or the player is switched off.
    EntityView* ViewObjectCreate();
    EntityView* ViewObjectCreate(Vector3 position);
    void ViewObjectDestroy();
    // Lets go of the view, which stays in the scene on its own.
    void ViewObjectDetach();
    // While a new view is being set up.
    bool IsInitializing() const { return isInitializing; }

    // One "no" keeps the view from being made.
    static inline Hook<bool(EntityBase&)> OnVisibilityConfirm;
    Hook<bool(EntityBase&)> OnThisVisibilityConfirm;
    // After a view was made, and before it is destroyed.
    static inline Event<EntityView&, bool> OnEntityVisibility;
    Event<EntityView&, bool> OnThisEntityVisibility;

    // All none without a view.
    EntityView* ViewObject() const { return view; }
    SceneObject* ViewGameObject() const { return view ? &view->GetObject() : nullptr; }
    BubbleNode* GetBubbleNode() const { return view ? view->GetBubbleNode() : nullptr; }
    template <class T> T* GetViewComponent() const { return view ? view->GetComponent<T>() : nullptr; }
    template <class T> T* GetViewComponentInChildren() const {
        return view ? view->GetObject().GetComponentBelow<T>(true) : nullptr;
    }

    // In the list's space, also inside a parent. Both are kept while there is no view.
    Vector3 ViewObjectPosition() const;
    void SetViewObjectPosition(Vector3 value);
    Vector3 ViewObjectWorldPosition() const;
    void SetViewObjectWorldPosition(Vector3 value);

    Vector3 Position() const override { return ViewObjectWorldPosition(); }
    // What its view says, else its kind's.
    Vector3 Size() const override;
    SceneObject* GetGameObject() const override { return ViewGameObject(); }

protected:
    // The components are there, the saved state and the view are not.
    virtual void Init() { OnEntityInit(*this); }
    // At the end of the frame of its creation; for a loaded one, of the frame in which it got its view.
    virtual void Start() { ViewObjectCreate(); }
    // Once, before anything of it is taken down.
    virtual void OnDestroy(bool /*isClearing*/) {}

    // Answers the state that is taken.
    virtual EntityState OnStateChanged(EntityState asked) { return asked; }
    virtual void OnAfterStateChanged(EntityState /*previous*/, EntityState /*taken*/) {}

    // An object at the entity's position, best still inactive; none to stay unseen.
    virtual SceneObject* ViewObjectInstantiate(EntityData& kind);
    virtual void ViewObjectDestructor(EntityView& leaving) { DestroyNow(&leaving.GetObject()); }
    virtual void OnViewEnable() {}
    virtual void OnViewDisable() {}

private:
    friend class EntityStarter;
    friend class PlayerEntities;

    void Bind(EntityData& kind, EntityID ownID, PlayerEntities& list, Vector3 worldPosition);
    void Initialize();
    void OnRelease() final;

    bool MayBeSeen();
    void AdoptView(SceneObject& object);
    void SetUpView();
    void PlaceViewInTree();
    void TellVisibility(bool visible);
    EntityView* LetGoOfView(bool tellVisibility);

    EntityID id = 0;
    EntityData *ownKind = nullptr, *overrideKind = nullptr;
    Player* player = nullptr;
    Ref<PlayerEntities> controller;
    ComponentList components;
    EntityState state = EntityState::NONE;
    JsonObject jsonData = nullptr;
    std::vector<RoutineHandle> routines;

    Ref<EntityBase> parent;
    std::vector<Ref<EntityBase>> children;
    Ref<EntityView> view;
    Vector3 position;

    bool isTemporary = false, isTemporaryByDesign = false;
    bool hasStarted = false, isInitializing = false, isViewLeaving = false, isLeaving = false;
};
