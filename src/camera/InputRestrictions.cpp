/*
 * Keeps the callers' blocks and permissions in two maps and reduces them to one set of flags plus
 * one list of allowed objects. Block and Allow edit their map and then call UpdateRestrictions,
 * which rebuilds both results from scratch and raises OnUpdateRestrictions. The checks for taps
 * and touches rely on these results, so a change counts only after a recomputation. Objects of the
 * world and of the interface share the one list.
 */
#include "camera/InputRestrictions.h"

#include "camera/GameCamera.h"
#include "camera/Permissions.h"
#include "engine/system/Log.h"
#include "engine/ui/PointerEvent.h"
#include "state/entities/EntityView.h"

namespace {

// Both by the caller's Id.
std::map<uint64_t, InputRestrictions::Restrictions> MapRestrictions;
std::map<uint64_t, Owned<Permissions>> MapPermissions;
InputRestrictions::Objects AllowedTotal;

}

bool InputRestrictions::IsRestricted(Restrictions anyOf) { return HasAny(currentRestrictions, anyOf); }

InputRestrictions::Restrictions InputRestrictions::GetRestrictions(const Object* caller) {
    auto found = caller ? MapRestrictions.find(caller->Id()) : MapRestrictions.end();
    return found == MapRestrictions.end() ? Restrictions::None : found->second;
}

bool InputRestrictions::GotPermissions(const Object* caller) { return caller && MapPermissions.contains(caller->Id()); }

void InputRestrictions::Block(const Object* caller, Restrictions flags) {
    if (!caller) return Log::Error("Input can't be blocked or unblocked without a caller");
    if (flags != Restrictions::None) MapRestrictions[caller->Id()] = flags;
    else if (!MapRestrictions.erase(caller->Id())) return;
    UpdateRestrictions();
}

void InputRestrictions::Block(Restrictions flags, bool forced) {
    if (forced) MapRestrictions.clear();
    // Block would find nothing to erase in the cleared map and return without recomputing, so the
    // update is called directly.
    if (forced && flags == Restrictions::None) UpdateRestrictions();
    else Block(GameCamera::Instance(), flags);
}

void InputRestrictions::Unblock(bool forced) { Block(Restrictions::None, forced); }

void InputRestrictions::Allow(const Object* caller, Restrictions lifted, ObjectSource objects, GetterSource getters) {
    if (!caller || caller->IsDestroyed()) return;
    if (lifted != Restrictions::None || objects || getters)
        MapPermissions[caller->Id()] = Make<Permissions>(lifted, std::move(objects), std::move(getters));
    else if (!MapPermissions.erase(caller->Id())) return;
    UpdateRestrictions();
}

void InputRestrictions::Allow(const Object* caller, Restrictions lifted, SceneObject& object) {
    Allow(caller, lifted, [object = Ref<SceneObject>(&object)] { return Objects{object}; });
}

void InputRestrictions::UpdateRestrictions(const Object* caller) {
    if (GotPermissions(caller)) UpdateRestrictions();
}

void InputRestrictions::UpdateRestrictions() {
    // Read before the flags are rebuilt, so that the frame rate is raised only when the interface
    // goes from free to blocked.
    bool interfaceWasBlocked = IsRestricted(Restrictions::UI);
    // Comes before the rebuild, or a dead caller's flags would still count and its sources could
    // read members that are gone.
    DropDeadCallers();

    currentRestrictions = Restrictions::None;
    for (auto& [caller, flags] : MapRestrictions) currentRestrictions |= flags;
    AllowedTotal.clear();
    for (auto& [caller, permissions] : MapPermissions) {
        // Permissions are applied after all blocks, so one caller's lift beats everybody's flags:
        // Clicks and UI together give 9, and lifting UI leaves 1.
        currentRestrictions &= ~permissions->Perm();
        std::ranges::copy(permissions->Allowed(), std::back_inserter(AllowedTotal));
    }

    // Taken off at each recomputation and added again only if still needed, so that repeated
    // updates don't subscribe it twice.
    ClickUITransfer.Remove<&BlockUI>();
    if (IsRestricted(Restrictions::UI)) {
        // A scripted scene plays: nobody touches the screen, yet it must run smoothly.
        GameCamera* camera = GameCamera::Instance();
        if (!interfaceWasBlocked && camera && camera->IsFPSDynamic()) camera->SetFPSMax();
        ClickUITransfer.Add<&BlockUI>();
    }
    OnUpdateRestrictions();
}

void InputRestrictions::DropDeadCallers() {
    auto isDead = [](const auto& entry) { return !Ref<Object>::FromId(entry.first); };
    // Added rather than joined by ||, which would skip the second map once the first had lost an
    // entry.
    if (std::erase_if(MapPermissions, isDead) + std::erase_if(MapRestrictions, isDead) > 0)
        Log::Warning("Permission owner got destroyed!");
}

// What takes the taps may be a part of an entity's view, as a construction site's tent is.
bool InputRestrictions::IsClickAllowed(const SceneObject& target) {
    if (!IsRestricted(Restrictions::Clicks)) return true;
    const auto* view = target.GetComponentAbove<EntityView>();
    return std::ranges::any_of(AllowedTotal, [&](const SceneObject* allowed) {
        return allowed && (allowed == &target || (view && allowed == &view->GetObject()));
    });
}

bool InputRestrictions::CheckClickAllowed(SceneObject*& target, bool isLongPress) {
    if (!target) return false;
    if (!IsClickAllowed(*target)) return false;
    // Runs after the check, so an object put in by a subscriber isn't compared with the allowed
    // ones again. The condition stops the calls once the target is cleared, which spares later
    // subscribers a null.
    ClickTransfer.CallWhile([&] { return target != nullptr; }, target, isLongPress);
    return target;
}

bool InputRestrictions::CheckUIClickBlocked(const SceneObject* object, bool checkDescendants) {
    // With an empty list none_of is true, so any object counts as blocked.
    return !object || std::ranges::none_of(AllowedTotal, [&](const SceneObject* allowed) {
        return allowed && (checkDescendants ? object->IsChildOf(*allowed) : object == allowed);
    });
}

void InputRestrictions::BlockUI(std::vector<RaycastResult>& results, const PointerEvent&) {
    std::erase_if(results, [](const RaycastResult& result) { return CheckUIClickBlocked(result.object, true); });
}
