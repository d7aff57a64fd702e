/*
 * Takes an entity from creation to destruction, along with the view that shows it. Bind must come
 * before Initialize, which copies the components from the kind that Bind stores. A view may come
 * and go while the entity lives on; without one, the position is kept in the space of the list's
 * object. Components and listeners may destroy the entity or its view while they are being called,
 * so isLeaving and the view are tested again between the steps.
 */
#include "state/entities/EntityBase.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "state/entities/PlayerEntities.h"

FIELDS(EntityBase)

EntityBase* EntityBase::Create(EntityData* kind, Vector3 worldPosition, EntityID id, PlayerEntities* list) {
    if (!list) list = PlayerEntities::Active();
    EntityBase* entity = nullptr;
    // The result stays null if the kind or the list is missing, and also if the creation fails.
    if (kind && list) Guarded(kind, [&] { entity = list->CreateEntity(*kind, worldPosition, id); });
    return entity;
}

void EntityBase::Bind(EntityData& kind, EntityID ownID, PlayerEntities& list, Vector3 worldPosition) {
    ownKind = &kind;
    id = ownID;
    controller = &list;
    player = list.GetPlayer();
    // Needs the controller set above, whose object converts the position from world to local.
    SetViewObjectWorldPosition(worldPosition);
    // A deep copy, so that changes to this entity's data don't reach the authored placement.
    if (const EntityPlacement* placement = Defaults(); placement && placement->state)
        jsonData = placement->state.DeepCopy();
}

void EntityBase::Initialize() {
    components.InstantiateFrom(ownKind->Components(), *this);
    // An OnInit may destroy the entity; the components after it and Init are then skipped.
    for (ComponentDataBase* component : components)
        if (!isLeaving) component->OnInit();
    if (!isLeaving) Init();
    // Read after Init, so that an entity which marks itself temporary there counts as temporary by
    // design.
    isTemporaryByDesign = isTemporary;
}

// Every step is guarded: a failing listener must not leave half an entity behind.
void EntityBase::Destroy(bool isClearing, bool removeView) {
    // The flag goes up before anyone is told, so a listener that calls Destroy again returns here.
    if (!controller || std::exchange(isLeaving, true)) return;
    Guarded(this, [&] { OnDestroy(isClearing); });
    controller->Remove(*this, isClearing);
    Guarded(this, [&] { OnThisEntityDestroy(isClearing); });
    Guarded(this, [&] { OnEntityDestroy(*this, isClearing); });
    // The view goes first, so components hear OnViewDisable before OnDestroy.
    removeView ? ViewObjectDestroy() : ViewObjectDetach();
    for (ComponentDataBase* component : components) Guarded(component, [&] { component->OnDestroy(); });
    DestroyNow(this);
}

void EntityBase::OnRelease() {
    Destroy();
    // Destroy returns without raising the flag when there is no controller.
    isLeaving = true;
    // The list is emptied first, so that a stopping routine can't change it under the loop.
    for (RoutineHandle& routine : std::exchange(routines, {})) routine.Stop();
}

const EntityPlacement* EntityBase::Defaults() const { return controller ? controller->FindPlacement(id) : nullptr; }
PlayerEntities* EntityBase::Controller() const { return controller; }
const std::string& EntityBase::Name() const { return GetEntityData().Name(); }
std::string EntityBase::LogName() const { return ownKind ? Format("{0} {1}", Name(), id) : Object::LogName(); }

void EntityBase::SetEntityData(EntityData* kind) {
    if (isLeaving) return;
    // Taken before the override changes the answer: Relist needs the kind that the entity had
    // until now.
    EntityData& former = GetEntityData();
    overrideKind = kind;
    controller->Relist(*this, former);
    OnEntityDataChanged(*this);
}

void EntityBase::SetParent(EntityBase* value) {
    // Walks up from the new parent before anything changes. If A stands in B, giving B the parent
    // A meets B on the way and throws.
    for (EntityBase* above = value; above; above = above->parent)
        if (above == this) throw std::logic_error(Format("{0} can't stand inside itself", LogName()));
    if (parent) std::erase(parent->children, Ref(this));
    parent = value;
    if (parent) parent->children.push_back(this);
    PlaceViewInTree();
}

void EntityBase::SetTemporary(bool value) {
    if (std::exchange(isTemporary, value) != value) OnTemporaryFlagChanged(*this);
}

RoutineHandle EntityBase::StartRoutine(Routine routine) {
    return isLeaving ? RoutineHandle() : Routines::Start(*this, std::move(routine), routines);
}

void EntityBase::StartRoutine(RoutineHandle& slot, Routine routine) {
    // The former routine stops even when the entity is leaving and no new one starts.
    slot.Stop();
    if (!isLeaving) Routines::Start(*this, std::move(routine), routines, &slot);
}

void EntityBase::StateChange(EntityState asked) {
    if (IsDestroyed()) return;
    // The hook may answer with another state than the one asked for, and its answer is what gets
    // stored and told. Components hear it while the member still holds the former state. An equal
    // state is not filtered out: SetUpView relies on that to tell a new view the current one.
    EntityState taken = OnStateChanged(asked);
    for (ComponentDataBase* component : components)
        if (!IsDestroyed()) component->OnStateChanged(taken);
    EntityState previous = std::exchange(state, taken);
    if (!IsDestroyed()) OnAfterStateChanged(previous, taken);
    if (!IsDestroyed()) OnStateChangedEvent(*this, taken);
}

JsonObject EntityBase::Serialize() {
    JsonObject json{{"eId", id}};
    // The kind is written only where no placement exists, and it is the entity's own kind, not an
    // override.
    if (!Defaults()) json.Set("sId", ownKind->id);
    if (state != EntityState::NONE) json.Set("st", int(state));
    if (JsonObject saved = components.Serialize()) json.Set("cm", std::move(saved));
    return jsonData = json;
}

// A derived class may keep something else under the state's key.
static EntityState SavedState(const JsonValue& saved) {
    // Whatever is no whole number or lies above MOVE_OUT_SAD becomes NONE, so a state added behind
    // that one needs this bound moved.
    auto number = saved.IsWholeNumber() ? saved.As<uint8_t>() : std::nullopt;
    return number && *number <= uint8_t(EntityState::MOVE_OUT_SAD) ? EntityState(*number) : EntityState::NONE;
}

void EntityBase::Deserialize(const JsonObject& json) {
    EntityState saved = SavedState(json["st"]);
    jsonData = json;
    components.Deserialize(json.GetObject("cm"), *this);
    // Comes last, so that components have their saved values when they hear of the state.
    StateChange(saved);
}

EntityView* EntityBase::ViewObjectCreate(Vector3 at) {
    SetViewObjectPosition(at);
    return ViewObjectCreate();
}

EntityView* EntityBase::ViewObjectCreate() {
    // An entity has at most one view; asking again returns the one that exists.
    if (view || !MayBeSeen()) return view;
    SceneObject* object = ViewObjectInstantiate(GetEntityData());
    if (!object) return view;
    // What the entity did meanwhile may have ended it, or made another view.
    if (isLeaving || view) {
        ViewObjectDestructor(object->GetOrAddComponent<EntityView>());
        return view;
    }
    AdoptView(*object);
    SetUpView();
    return view;
}

bool EntityBase::MayBeSeen() {
    if (!ownKind) return Log::Error("EntityData is null! Cannot create object", this), false;
    if (isLeaving || !controller->IsShown()) return false;
    // Those who are asked may destroy the entity, hence the last test.
    return OnVisibilityConfirm.All(true, *this) && OnThisVisibilityConfirm.All(true, *this) && !isLeaving;
}

SceneObject* EntityBase::ViewObjectInstantiate(EntityData& kind) {
    if (!kind.Prefab()) return nullptr;
    // Inactive, so that SetUpView can run InitEarly on its parts before switching it on.
    SceneObject& object = InstantiateInactive(*kind.Prefab(), &controller->GetObject());
    object.SetLocalPosition(position);
    object.SetRotation({});
    return &object;
}

void EntityBase::AdoptView(SceneObject& object) {
    object.SetName(Name());
    view = &object.GetOrAddComponent<EntityView>();
    view->entity = this;
    PlaceViewInTree();
}

// Whoever is told may take the view away again, or the whole entity: the rest is then not told.
void EntityBase::SetUpView() {
    // Held as a Ref, so that the test below fails both for a view that was destroyed and for one
    // that was replaced.
    Ref<EntityView> made = view;
    auto stays = [&] { return made && view == made; };
    SceneObject& object = made->GetObject();
    EntityData& kind = GetEntityData();

    auto earlyParts = object.GetComponentsBelow<IEarlyEntityView>(true);
    for (IEarlyEntityView* part : earlyParts | std::views::reverse)
        if (stays()) part->InitEarly(this, kind);
    if (stays()) object.SetActive(true);

    isInitializing = true;
    Finally end([&] { isInitializing = false; });
    for (ComponentDataBase* component : components)
        if (stays()) component->OnViewEnable(*made);
    if (!stays()) return;
    for (IEntityView* part : made->ViewInterfaces())
        if (stays()) part->Init(this, kind);
    // A child's view that was made earlier hangs under the list's object and now moves below this
    // one. The loop runs over a copy, in case the children change meanwhile.
    for (EntityBase* child : std::vector(children))
        if (child) child->PlaceViewInTree();
    if (stays()) OnViewEnable();
    if (stays()) StateChange(state);
    if (stays()) TellVisibility(true);
    if (stays()) OnGameObjectChanged();
}

void EntityBase::PlaceViewInTree() {
    if (view)
        view->GetObject().SetParent(parent && parent->view ? &parent->view->ChildNode() : &controller->GetObject());
}

void EntityBase::TellVisibility(bool visible) {
    Ref<EntityView> told = view;
    OnThisEntityVisibility(*told, visible);
    // The first event may have removed the view; the second is then not sent.
    if (told && view == told) OnEntityVisibility(*told, visible);
}

void EntityBase::ViewObjectDestroy() {
    if (EntityView* leaving = LetGoOfView(true)) Guarded(this, [&] { ViewObjectDestructor(*leaving); });
}

void EntityBase::ViewObjectDetach() { LetGoOfView(false); }

EntityView* EntityBase::LetGoOfView(bool tellVisibility) {
    // The flag stops a callback below from starting the same removal again.
    if (!view || std::exchange(isViewLeaving, true)) return nullptr;
    // Must be read while the view is there, since afterwards this member is the only record of the
    // place.
    position = ViewObjectPosition();
    if (tellVisibility) Guarded(this, [&] { TellVisibility(false); });
    // The children's views are destroyed even if this one is only detached.
    for (const Ref<EntityBase>& child : std::vector(children))
        if (child) child->ViewObjectDestroy();
    for (ComponentDataBase* component : components) Guarded(component, [&] { component->OnViewDisable(); });
    Guarded(this, [&] { OnViewDisable(); });

    // The view is cleared and the flag lowered before OnGameObjectChanged, so a listener can
    // already make a new view.
    Ref<EntityView> leaving = std::exchange(view, nullptr);
    isViewLeaving = false;
    if (leaving) leaving->entity = nullptr;
    Guarded(this, [&] { OnGameObjectChanged(); });
    return leaving;
}

Vector3 EntityBase::ViewObjectPosition() const {
    if (!view) return position;
    const SceneObject &object = view->GetObject(), &list = controller->GetObject();
    // Directly under the list the local position is the answer; below a parent's view it is
    // converted through the world. With the list at x = 10, unrotated and unscaled, a view at
    // world x = 13 gives 3.
    return object.Parent() == &list ? object.LocalPosition() : list.ToLocal(object.Position());
}

void EntityBase::SetViewObjectPosition(Vector3 value) {
    position = value;
    // Set through the world, because the view may hang below another view instead of the list.
    if (view) view->GetObject().SetPosition(controller->GetObject().ToWorld(value));
}

Vector3 EntityBase::ViewObjectWorldPosition() const {
    if (view) return view->GetObject().Position();
    return controller ? controller->GetObject().ToWorld(position) : position;
}

void EntityBase::SetViewObjectWorldPosition(Vector3 value) {
    SetViewObjectPosition(controller->GetObject().ToLocal(value));
}

Vector3 EntityBase::Size() const {
    // A view part that defines a size goes before the kind, so the size may change when a view
    // comes or goes.
    auto* sized = GetViewComponent<ISizeDefine>();
    return sized ? sized->Size() : GetEntityData().Size();
}
