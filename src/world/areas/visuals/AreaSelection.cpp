/*
 * Shows the highlight of an area or of loose nodes, from a cache of finished meshes where it can.
 * ShowHighlight either switches to a cached mesh or notes the area in currentlyApplied and starts
 * a build, whose result MeshCalculated files under that area. SwitchMeshes fades the new mesh in
 * while a copy of the old one fades out. Hiding takes the same way with a null mesh.
 */
#include "world/areas/visuals/AreaSelection.h"

#include "camera/GameCamera.h"
#include "core/collections/ExList.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "presentation/behaviours/MonoBase.h"
#include "state/player/Player.h"
#include "world/areas/AreaManager.h"
#include "world/map/Map.h"

FIELDS(AreaSelection)

void AreaSelection::OnWake() {
    Base::OnWake();
    instance = this;
    Map::OnGridInitialized.Add<&AreaSelection::UpdateGrid>(this);
    Area::OnGlobalUnlocked.Add<&AreaSelection::OnAreaUnlocked>(this);
    Player::OnBeforeLoad.Add<&AreaSelection::HideHighlight>(this);
}

void AreaSelection::OnStart() {
    if (const AreaManager* manager = AreaManager::Instance()) areaMeshesSorted.resize(size_t(manager->MaxID() + 1));
}

void AreaSelection::OnDestroy() {
    Base::OnDestroy();
    areaMeshesSorted.clear();
    areaMeshes.clear();
}

void AreaSelection::ShowHighlight(Area* area) {
    if (!area) return HideHighlight();
    GameCamera::OnScrollBegin.AddOnce<&AreaSelection::HideHighlight>(this);
    if (SharedMesh cached = ExList::Get(areaMeshesSorted, area->Index())) {
        // Forgotten here, so that no later mesh is filed under the area that was asked for before.
        currentlyApplied = nullptr;
        StopAllRoutines();
        SwitchMeshes(std::move(cached));
    } else {
        // Has to be set before the build, since MeshCalculated takes from it the area that the
        // mesh belongs to.
        currentlyApplied = area;
        ApplySoft(area->Nodes());
    }
}

void AreaSelection::ShowHighlight(const std::vector<Node*>& nodes) {
    currentlyApplied = nullptr;
    ApplySoft(nodes);
}

void AreaSelection::HideHighlight() {
    GameCamera::OnScrollBegin.Remove<&AreaSelection::HideHighlight>(this);
    StopBuild();
    currentlyApplied = nullptr;
    SwitchMeshes(nullptr);
}

// The cache

void AreaSelection::MeshCalculated(const SharedMesh& mesh) {
    Area* area = std::exchange(currentlyApplied, nullptr);
    if (!area || !ExList::IsInRange(areaMeshesSorted, area->Index())) return;
    mesh->Name = area->GetObject().Name() + "_mesh";
    // The same mesh goes into both lists: this one gives the age for dropping, the other finds it
    // by index. A sixth mesh pushes out the oldest.
    areaMeshes.push_back(mesh);
    areaMeshesSorted[area->Index()] = mesh;
    while (areaMeshes.size() > cacheSize) ClearCache(areaMeshes.front());
}

void AreaSelection::OnAreaUnlocked(Area& area, bool open) {
    if (open) ClearCache(area.Index());
}

void AreaSelection::ClearCache(int areaIndex) { ClearCache(ExList::Get(areaMeshesSorted, areaIndex)); }

// The pointer comes by value because MeshCalculated passes the front of the very list that is
// erased from; a reference would change its meaning halfway.
void AreaSelection::ClearCache(SharedMesh mesh) {
    std::erase(areaMeshes, mesh);
    ExList::Replace(areaMeshesSorted, mesh, nullptr);
}

// Fading

void AreaSelection::SwitchMeshes(SharedMesh next, SharedMesh previous) {
    Show(std::move(next));
    // Without animation the switch is complete here, and no copy of the old mesh is made.
    if (!DoAnimate) return;
    if (ShownMesh()) {
        StopAllRoutines();
        StartRoutine(FadeIn());
    }
    if (!previous || !GetObject().IsActiveInScene()) return;
    // Each on an object of its own, since several may be leaving at once.
    MeshRenderer& copy = CreateCopy();
    copy.EditMesh() = *previous;
    // The routine runs on the copy's own component, so that StopAllRoutines on this one can't cut
    // it short and leave the copy in the scene.
    copy.GetObject().GetOrAddComponent<MonoBase>().StartRoutine(FadeOut(&copy));
}

Routine AreaSelection::FadeIn() {
    constexpr float speed = 8;
    for (float alpha = 0; alpha < 1; alpha += speed * Clock::Delta()) {
        SetAlpha(Filter(), alpha);
        co_await NextFrame();
    }
    // The loop's last alpha was below 1.
    SetAlpha(Filter(), 1);
}

Routine AreaSelection::FadeOut(Ref<MeshRenderer> copy) {
    for (float t = 0; t < 1; t += FadeSpeed * Clock::Delta()) {
        SetAlpha(*copy, 1 - t);
        co_await NextFrame();
    }
    Destroy(&copy->GetObject());
}
