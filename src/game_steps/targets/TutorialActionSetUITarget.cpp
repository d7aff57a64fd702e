/*
 * Turns scene paths into interface targets. Data looks the paths up at first use and keeps the
 * objects; SetData goes the other way and derives the paths from given objects.
 */
#include "game_steps/targets/TutorialActionSetUITarget.h"

#include "camera/InputRestrictions.h"
#include "engine/object/Fields.h"
#include "engine/scene/Scenes.h"

FIELDS(TutorialActionSetUITarget, objectPath)
CONSTANTS(TutorialActionSetUITarget, Name)

static SceneObject* FindByScenePath(std::string_view path) {
    if (path.empty()) return nullptr;
    // For "shop/root/button" the scene is "shop": if it is loaded, the whole path is looked up,
    // else the path is taken to lack a scene and tried in each. Without a slash the whole text is
    // tested as a scene.
    return Scenes::IsLoaded(path.substr(0, path.find('/'))) ? Scenes::FindObject(path) : Scenes::FindInAnyScene(path);
}

void TutorialActionSetUITarget::Begin() {
    UITargets() = Data();
    InputRestrictions::UpdateRestrictions(TargetsKey());
    Complete();
}

const UITargetList& TutorialActionSetUITarget::Data() {
    if (!std::exchange(isInitialized, true))
        for (const std::string& path : objectPath) data.push_back(FindByScenePath(path));
    return data;
}

void TutorialActionSetUITarget::SetData(UITargetList objects) {
    data = std::move(objects);
    // Keeps Data from appending the objects of the paths to those given here.
    isInitialized = true;
    UpdateSerialization();
}

void TutorialActionSetUITarget::UpdateSerialization() {
    objectPath.clear();
    for (const SceneObject* object : data) objectPath.push_back(GetPath(object));
}

void TutorialActionSetUITarget::ClearCache() {
    data.clear();
    isInitialized = false;
}

void TutorialActionSetUITarget::OnEnable() { Scenes::OnActiveChanged.AddOnce<&Self::ClearCache>(this); }

void TutorialActionSetUITarget::OnDisable() {
    Scenes::OnActiveChanged.Remove<&Self::ClearCache>(this);
    ClearCache();
}
