#pragma once

#include "engine/scene/Component.h"

namespace Engine {

class TemplateReader;

// The loaded scenes. A scene is written like a template, in data/scenes/; its children are its root objects.
class Scenes {
public:
    enum class Mode { Single, Additive };

    // All of it has woken when this returns. Single unloads the others and makes it the active scene.
    static bool Load(std::string_view name, Mode mode = Mode::Single);
    // Reads some of it in each frame, out of everybody's sight, and tells how much, from 0 to 1. In its last frame it
    // does the rest of what Load does. Stopped before, it leaves nothing; nor does it add a scene that is there by
    // then.
    static Routine LoadOverFrames(std::string name, Mode mode, std::function<void(float)> onProgress = {});
    static void Unload(std::string_view name);
    // Also what was to outlive scenes.
    static void UnloadAll();
    static bool IsLoaded(std::string_view name);

    // Where objects without a parent go.
    static const std::string& ActiveName() { return ActiveTop().Name(); }
    static void SetActive(std::string_view name);
    static inline Event<> OnActiveChanged;
    static double SecondsSinceLoad();

    static std::vector<SceneObject*> Roots(std::string_view name);
    // By "scene/root/child".
    static SceneObject* FindObject(std::string_view path);
    // By "root/child", in the scene that was loaded last of those that have it.
    static SceneObject* FindInAnyScene(std::string_view path);
    static SceneObject* FindByTag(std::string_view tag);
    // Walks every scene: for start-up and rare events.
    template <class T> static std::vector<T*> FindAll(bool includeInactive = false) {
        std::vector<T*> found;
        for (SceneObject* top : tops) top->GatherBelow(found, includeInactive);
        return found;
    }
    template <class T> static T* Find(bool includeInactive = false) {
        for (SceneObject* top : tops)
            if (T* found = top->GetComponentBelow<T>(includeInactive)) return found;
        return nullptr;
    }

    // Makes it a root that outlives every scene.
    static void KeepAcrossScenes(SceneObject& object);

private:
    friend class SceneObject;
    friend class TreeCopy;
    static void Enter(SceneObject& top, TemplateReader& reader, Mode mode);
    static SceneObject& ActiveTop();
    static SceneObject& AddTop(std::string_view name);
    static SceneObject* FindTop(std::string_view name);

    // Each scene hangs from a hidden object that bears its name.
    static inline std::vector<SceneObject*> tops;
};

}
