/*
 * Lends the views of entities to a timeline for one playing and puts them back afterwards. Prepare
 * ends the previous playing and listens for the next stop; Bind then notes the track bindings,
 * swaps views in for placeholders and points the emptied tracks at them. A load ends the run by
 * stopping the player, so it takes the same way back through OnStopped: the views return, the
 * player gets its former timeline, and the component goes.
 */
#include "game_steps/cutscenes/CutsceneRun.h"

#include "engine/anim/Animator.h"
#include "engine/anim/Timeline.h"
#include "engine/anim/TimelinePlayer.h"
#include "engine/draw/SortingGroup.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "entities/producers/IdleBubbleView.h"
#include "state/entities/PlayerEntities.h"
#include "state/player/Player.h"
#include "world/objects/ComponentMapObjectData.h"
#include "world/objects/MapObject.h"

FIELDS(CutsceneRun)

static const SceneObject* ObjectOf(const Object* bound) {
    // A component is traced to the object that carries it; null or anything else gives null.
    if (auto* component = dynamic_cast<const Component*>(bound)) return &component->GetObject();
    return dynamic_cast<const SceneObject*>(bound);
}

// Climbs to the root and joins the names on the way back: B in A under the root gives "A/B", the
// root itself an empty path. The object must stand below the root, or the climb runs out of
// parents.
static std::string PathBelow(const SceneObject& root, const SceneObject& object) {
    if (&object == &root) return "";
    const SceneObject* parent = object.Parent();
    return parent == &root ? object.Name() : PathBelow(root, *parent) + "/" + object.Name();
}

CutsceneRun& CutsceneRun::Prepare(TimelinePlayer& player) {
    // An earlier run on this player hears the stop, returns its views and timeline and removes
    // itself. Only then is the timeline read below the one to go back to.
    player.Stop();
    auto& run = player.GetObject().AddComponent<CutsceneRun>();
    run.originalAsset = player.GetTimeline();
    player.OnStopped.Add<&CutsceneRun::OnStopped>(&run);
    Player::OnBeforeLoad.Add<&CutsceneRun::OnBeforeLoad>(&run);
    return run;
}

TimelinePlayer& CutsceneRun::ThePlayer() const { return *GetComponent<TimelinePlayer>(); }

void CutsceneRun::OnBeforeLoad() { ThePlayer().Stop(); }

void CutsceneRun::OnStopped() {
    // Comes before the timeline is exchanged, because ReleaseTracks walks the tracks of the one
    // that was played.
    Unbind();
    ThePlayer().SetTimeline(originalAsset);
    if (isCopy) Destroy(&GetObject());
    // Must stay last: no member may be touched once the component is gone.
    DestroyNow(this);
}

// Before the cutscene

void CutsceneRun::Bind(const std::vector<Ref<EntityBase>>& entities, const std::vector<std::string>& places) {
    // Taken before any view moves in, while the placeholders still exist to yield their paths.
    const std::vector<BindInfo> bindings = RecordBindings();
    // Surplus entries on either side are ignored: three entities with two paths place two. An
    // empty path or a missing entity leaves its pair out.
    for (size_t i = 0; i < std::min(entities.size(), places.size()); ++i)
        if (EntityBase* entity = places[i].empty() ? nullptr : entities[i].Get()) Place(*entity, places[i]);
    for (const BindInfo& binding : bindings) Rebind(binding);
}

std::vector<CutsceneRun::BindInfo> CutsceneRun::RecordBindings() const {
    std::vector<BindInfo> bindings;
    const Timeline* timeline = ThePlayer().GetTimeline();
    if (!timeline) return bindings;
    for (const auto& track : timeline->Tracks()) {
        const Object* bound = ThePlayer().Binding(*track);
        const SceneObject* object = ObjectOf(bound);
        // Targets outside the player's own tree are not replaced, so they need no record, and
        // PathBelow could not reach the root from them.
        if (object && object->IsChildOf(GetObject()))
            bindings.push_back(
                {track.Get(), bound == object ? nullptr : &bound->DynamicType(), PathBelow(GetObject(), *object)});
    }
    return bindings;
}

void CutsceneRun::Place(EntityBase& entity, const std::string& path) {
    std::string steps = path;
    // FindChild gets forward slashes only, so a path may be written with either kind.
    std::ranges::replace(steps, '\\', '/');
    SceneObject* place = GetObject().FindChild(steps);
    if (!place) return Log::Error("Unable to find object at path " + path, this);
    entity.ViewObjectCreate();
    SceneObject* view = entity.ViewGameObject();
    if (!view) return Log::Error("Can't create view object for " + entity.LogName(), this);
    // One that it still acts in would take it back in the middle of this one.
    const auto* other = view->Parent() ? view->Parent()->GetComponentAbove<CutsceneRun>() : nullptr;
    if (other && other != this) other->ThePlayer().Stop();

    // Noted after the other run has let go, since its GiveBack resets parent, height and scale,
    // and before anything below changes them.
    EntityInfo& info = entititesUsed.emplace_back(EntityInfo{
        &entity, view, view->Parent(), {}, {}, view->Position().y, view->LocalRotation(), view->LocalScale()});
    // The view takes the placeholder's parent, position and name, so the recorded path now leads
    // to it. Rotation and scale are not taken over.
    view->SetParent(place->Parent());
    view->SetPosition(place->Position());
    view->SetName(place->Name());
    // Without a group the optional stays empty, and GiveBack leaves the sorting alone.
    if (auto* group = view->GetComponentBelow<SortingGroup>()) {
        info.SortingOrder = group->SortingOrder();
        group->SetSortingOrder(0);
    }
    // The cutscene alone drives the view.
    if (auto* animator = view->GetComponentBelow<Animator>(true)) {
        // Has to be read while the controller is still attached.
        info.animator.emplace(*animator);
        animator->SetController(nullptr);
    }
    // Must be gone before Rebind runs, so that the path finds the view and a track into the
    // placeholder reads as unbound.
    DestroyNow(place);
}

// Only what pointed into a placeholder has lost its target.
void CutsceneRun::Rebind(const BindInfo& binding) {
    if (!binding.SourceObject || ThePlayer().Binding(*binding.SourceObject)) return;
    SceneObject* object = GetObject().FindChild(binding.Path);
    // A track that held a component needs one of that type on the view; one that held the object
    // itself takes the object. If the view has no such component, the error below is logged.
    const TypeInfo* type = binding.SourceTargetType;
    if (Object* target = object && type ? object->As(type->name) : object)
        return ThePlayer().SetBinding(*binding.SourceObject, target);
    Log::Error("Unable to find object for binding at path " + binding.Path, this);
}

// After it

void CutsceneRun::Unbind() {
    // The list is emptied first, so a second call finds nothing. Going backwards matters when one
    // view was placed twice: its first entry, which knows the real parent, has the last word. An
    // entity that is gone or has another view by now is skipped.
    for (const EntityInfo& info : std::exchange(entititesUsed, {}) | std::views::reverse)
        if (info.Entity && info.view && info.Entity->ViewGameObject() == info.view)
            Guarded(info.Entity, [&] { GiveBack(info); });
}

void CutsceneRun::GiveBack(const EntityInfo& info) {
    SceneObject& view = *info.view;
    ReleaseTracks(view);
    view.SetName(info.Entity->Name());
    // A view that had no parent, or whose parent is gone, goes under its entity's controller.
    view.SetParent(info.OriginalParent ? info.OriginalParent.Get() : &info.Entity->Controller()->GetObject());
    // A farm saves no more of an entity's pose than its place on the ground. What else a cutscene that was broken off
    // has left of a hop or a turn would stay until the next start.
    const Vector3 place = view.Position();
    // A view that started at height 0.5 and was left at (4, 2, 7) ends at (4, 0.5, 7).
    view.SetPosition({place.x, info.height, place.z});
    view.SetLocalRotation(info.rotation);
    view.SetLocalScale(info.scale);

    // Precedes CheckState below, which needs the controller back.
    if (info.animator) info.animator->GiveBack();
    if (auto* group = info.SortingOrder ? view.GetComponentBelow<SortingGroup>() : nullptr)
        group->SetSortingOrder(*info.SortingOrder);
    // It may have begun or ended its work meanwhile, which only an animator with a controller hears.
    for (IdleBubbleView* part : view.GetComponentsBelow<IdleBubbleView>()) part->CheckState();
    auto* map = info.Entity->GetData<ComponentMapObjectData>();
    if (MapObject* object = map ? map->GetMapObject() : nullptr) object->ApplyToMap();
}

// A later playing without the entity must not move it.
void CutsceneRun::ReleaseTracks(const SceneObject& view) {
    const Timeline* timeline = ThePlayer().GetTimeline();
    if (!timeline) return;
    for (const auto& track : timeline->Tracks())
        if (const SceneObject* object = ObjectOf(ThePlayer().Binding(*track)); object && object->IsChildOf(view))
            ThePlayer().SetBinding(*track, nullptr);
}

CutsceneRun::AnimatorMemory::AnimatorMemory(Engine::Animator& animator)
    : Animator(&animator), Controller(animator.Controller()) {
    for (const AnimatorParameter& parameter : animator.Parameters())
        values.emplace_back(parameter.nameHash, animator.GetFloat(parameter.nameHash));
    for (int layer = 0; layer < animator.LayerCount(); ++layer) {
        // In a transition the state it is heading for counts, so the view comes back at the goal
        // and not halfway.
        const AnimatorStateInfo state =
            animator.IsInTransition(layer) ? animator.NextState(layer) : animator.CurrentState(layer);
        states.emplace_back(state.shortNameHash, state.normalizedTime);
    }
}

void CutsceneRun::AnimatorMemory::GiveBack() const {
    if (!Animator) return;
    // Comes first, as the parameters and states set below belong to the controller.
    Animator->SetController(Controller);
    for (const auto& [parameter, value] : values) Animator->SetFloat(parameter, value);
    for (int layer = 0; layer < std::ssize(states); ++layer)
        if (states[layer].first) Animator->Play(states[layer].first, layer, states[layer].second);
}
