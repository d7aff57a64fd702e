#pragma once

#include "core/text/StringHashed.h"
#include "engine/scene/Component.h"

namespace Engine {
class Material;
class SpriteRenderer;
}

// Shows a character in a window: a widget, or a copy of one that walks the map, which then stands on the lower edge of
// the holder and fills it. All holders share their hidden copies.
class MobPrefabPool : public Component {
    OBJECT(MobPrefabPool, Component)
public:
    // A copy of the template takes the place of the one shown. For no template that one stays, and the answer is none.
    SceneObject* Init(const SceneObject* character) { return Init(character, firstAnimation); }
    // A character that hasn't that animation plays its usual one.
    SceneObject* Init(const SceneObject* character, std::string_view animation);
    void Deinit();
    // The hidden copy is moved there, so that it outlives this holder.
    void Deinit(SceneObject* newParent);

    // These only exchange the copy, and only hide it.
    SceneObject* Pull(const SceneObject& character);
    void Push();

    SceneObject* CurrentPrefab() const { return currentPrefab; }
    SceneObject* PrefabDefault() const { return prefabDefault; }
    const StringHashed& FirstAnimation() const { return firstAnimation; }

    // Until the copy is hidden.
    void ReColor(Material* material);

    // Without an animation of their own they begin with that of the last Init.
    void StartClickerAnim(SceneObject* copy, std::optional<std::string_view> customStartAnimation = {});
    void RestartClickerAnim(std::optional<std::string_view> customStartAnimation = {});
    void LoopSingleAnimation(std::string_view animation);

    // A hidden copy or a new one, which neither walks nor takes taps. It is the caller's from now on.
    static SceneObject& InstantiateProcessed(const SceneObject& character, SceneObject* parent,
                                             bool dontApplyUILayer = false, bool dontChangeTransform = false);
    // False when the object has none.
    template <class T> static bool DeativateComponent(SceneObject& object) {
        T* component = object.GetComponent<T>();
        if (component) component->SetEnabled(false);
        return component;
    }

    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    struct HiddenCopy {
        Ref<const SceneObject> original;
        Ref<SceneObject> copy;
    };

    static SceneObject* TakeHidden(const SceneObject& character);
    static SceneObject& MakeCopy(const SceneObject& character, SceneObject* parent);
    Routine ShowDefaultLater();
    void ShowAgain();

    // By their templates, not their names: those that are written in place are all named after their base.
    static inline std::vector<HiddenCopy> prefabPool;

    Ref<SceneObject> prefabParent;   // else its own object
    Ref<SceneObject> prefabDefault;  // shown while it is given no other
    StringHashed firstAnimation;
    bool autoDespawn = true;  // others may use the copy while this holder is hidden
    bool dontApplyUILayer = false;

    Ref<SceneObject> currentPrefab;
    Ref<const SceneObject> currentOriginal, lastUsed;
    StringHashed currentAnimation;
    std::vector<Ref<SpriteRenderer>> spriteList;
    bool repainted = false;
    RoutineHandle mobAnimatorRoutine, delayedInitRoutine;
};
