/*
 * Shows one character at a time under a holder, as a copy with its walking, collider and own
 * behaviour switched off, and hides copies instead of destroying them. Init goes through Pull,
 * which puts the old copy away with Push and has InstantiateProcessed reuse a hidden copy of the
 * same original or make a new one. lastUsed outlives the copy, so that a holder with autoDespawn
 * can drop it when disabled and fetch it again when enabled; Deinit forgets both.
 */
#include "town/units/MobPrefabPool.h"

#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"
#include "engine/scene/BoxCollider.h"
#include "engine/ui/SpriteFigure.h"
#include "engine/walk/WalkAgent.h"
#include "presentation/behaviours/Billboard.h"
#include "presentation/behaviours/IDisableInGUI.h"
#include "presentation/switching/Materials.h"
#include "town/units/UnitAppearance.h"
#include "town/units/UnitAppearanceConfig.h"

FIELDS(MobPrefabPool, prefabParent, prefabDefault, firstAnimation, autoDespawn, dontApplyUILayer)

static Material* DefaultMaterial() { return Materials::Get(MaterialType::Sprite); }

static Vector3 DisplayScale(const SceneObject& copy) {
    if (!copy.GetComponent<UnitAppearance>()) return Vector3(1);
    const auto* config = copy.GetComponent<UnitAppearanceConfig>();
    float height = config && config->Height > 0 ? config->Height : 1;
    // A Height of 2 gives a scale of (-0.5, 0.5, 0.5), mirrored along x unless the config says
    // inverted. Without a config or a positive height the divisor is 1.
    return Vector3(config && config->IsInvertedHorizontal ? 1 : -1, 1, 1) / height;
}

void MobPrefabPool::OnWake() {
    // A window may be filled before it is first shown.
    if (!prefabDefault || currentPrefab) return;
    if (!autoDespawn) return void(Init(prefabDefault));
    lastUsed = prefabDefault;
    StartRoutine(delayedInitRoutine, ShowDefaultLater());
}

// Most windows name their own character meanwhile, and spare the copy.
Routine MobPrefabPool::ShowDefaultLater() {
    co_await Seconds(0.1f);
    ShowAgain();
}

void MobPrefabPool::OnEnable() {
    // While the delayed start is pending it will do this itself, unless Init stops it first.
    if (!delayedInitRoutine) ShowAgain();
}

void MobPrefabPool::ShowAgain() {
    if (autoDespawn && !currentPrefab && lastUsed) Init(lastUsed);
    // Init starts no animation while the holder is disabled, so a copy that was set then begins to
    // move here.
    RestartClickerAnim();
}

void MobPrefabPool::OnDisable() {
    delayedInitRoutine.Stop();
    if (autoDespawn) Push();
}

SceneObject* MobPrefabPool::Init(const SceneObject* character, std::string_view animation) {
    currentAnimation = std::string(animation);
    delayedInitRoutine.Stop();
    lastUsed = character;
    // Null leaves the copy that is shown; Deinit is what hides it.
    if (!character) return nullptr;
    Pull(*character);
    if (IsActiveAndEnabled()) StartClickerAnim(currentPrefab);
    return currentPrefab;
}

void MobPrefabPool::Deinit() {
    lastUsed = nullptr;
    Push();
}

void MobPrefabPool::Deinit(SceneObject* newParent) {
    // Push clears currentPrefab, so the copy is noted first. It moves while hidden and stays in
    // the pool for the next taker.
    Ref<SceneObject> shown = currentPrefab;
    Deinit();
    if (shown && newParent) shown->SetParent(newParent, Keep::Local);
}

SceneObject* MobPrefabPool::Pull(const SceneObject& character) {
    if (currentPrefab && currentOriginal == &character) return currentPrefab;
    // Before currentOriginal changes, since Push files the old copy under it.
    Push();
    currentOriginal = &character;
    currentPrefab =
        &InstantiateProcessed(character, prefabParent ? prefabParent.Get() : &GetObject(), dontApplyUILayer);
    return currentPrefab;
}

// Whoever takes the copy next must find it plain, and animated by nobody else.
void MobPrefabPool::Push() {
    // Done while the copy isn't in the pool yet: ReColor passes over pooled copies when it gathers
    // the sprites.
    if (repainted) ReColor(DefaultMaterial());
    spriteList.clear();
    mobAnimatorRoutine.Stop();
    SceneObject* copy = std::exchange(currentPrefab, nullptr);
    if (!copy) return;
    prefabPool.push_back({currentOriginal, copy});
    copy->SetActive(false);
}

void MobPrefabPool::ReColor(Material* material) {
    repainted = material != DefaultMaterial();
    // Gathered once and kept until Push, so sprites that join the copy later aren't painted.
    if (spriteList.empty())
        for (SpriteRenderer* sprite : GetObject().GetComponentsBelow<SpriteRenderer>(true)) {
            // Hidden copies still hang here, but are everybody's.
            auto holds = [&](const HiddenCopy& hidden) {
                return hidden.copy && sprite->GetObject().IsChildOf(*hidden.copy);
            };
            if (std::ranges::none_of(prefabPool, holds)) spriteList.push_back(sprite);
        }
    for (SpriteRenderer* sprite : spriteList)
        if (sprite) sprite->SetSharedMaterial(material);
}

void MobPrefabPool::StartClickerAnim(SceneObject* copy, std::optional<std::string_view> customStartAnimation) {
    // The loop may outlive the caller's text, so it gets a string of its own. A custom start
    // doesn't replace currentAnimation, to which the next plain restart returns.
    UnitAppearance::StartAnimationLoop(copy ? copy->GetComponent<UnitAppearance>() : nullptr, *this, mobAnimatorRoutine,
                                       std::string(customStartAnimation.value_or(currentAnimation)));
}

void MobPrefabPool::RestartClickerAnim(std::optional<std::string_view> customStartAnimation) {
    if (currentPrefab) StartClickerAnim(currentPrefab, customStartAnimation);
}

void MobPrefabPool::LoopSingleAnimation(std::string_view animation) {
    if (auto* unit = currentPrefab ? currentPrefab->GetComponent<UnitAppearance>() : nullptr)
        UnitAppearance::StartSingleAnimationLoop(unit, *this, mobAnimatorRoutine, std::string(animation));
}

SceneObject* MobPrefabPool::TakeHidden(const SceneObject& character) {
    // A hidden copy dies with the window under which it hangs.
    std::erase_if(prefabPool, [](const HiddenCopy& hidden) { return !hidden.copy; });
    // The copy hidden last is taken first: from A, B, A a call for A takes the third and leaves A,
    // B.
    for (auto hidden = prefabPool.end(); hidden != prefabPool.begin();) {
        if ((--hidden)->original != &character) continue;
        SceneObject* copy = hidden->copy;
        prefabPool.erase(hidden);
        return copy;
    }
    return nullptr;
}

SceneObject& MobPrefabPool::MakeCopy(const SceneObject& character, SceneObject* parent) {
    // Inactive, so that the parts below are switched off before the copy can run;
    // InstantiateProcessed activates it at its end.
    SceneObject& copy = InstantiateInactive(character, parent);
    DeativateComponent<UnitAppearance>(copy);
    DeativateComponent<WalkAgent>(copy);
    DeativateComponent<BoxCollider>(copy);
    for (IDisableInGUI* part : copy.GetComponentsBelow<IDisableInGUI>(true))
        dynamic_cast<Component&>(*part).SetEnabled(false);
    for (Billboard* billboard : copy.GetComponentsBelow<Billboard>(true)) {
        billboard->GetObject().SetLocalRotation({});
        billboard->SetEnabled(false);
    }
    return copy;
}

SceneObject& MobPrefabPool::InstantiateProcessed(const SceneObject& character, SceneObject* parent,
                                                 bool dontApplyUILayer, bool dontChangeTransform) {
    SceneObject* hidden = TakeHidden(character);
    SceneObject& copy = hidden ? *hidden : MakeCopy(character, parent);
    if (!dontApplyUILayer) copy.SetLayerOfTree(Layer::UI);
    // A reused copy still hangs where it was hidden, so it has to be moved here.
    copy.SetParent(parent, Keep::Local);
    copy.SetLocalPosition({});
    if (!dontChangeTransform) {
        copy.SetLocalScale(DisplayScale(copy));
        copy.SetLocalRotation({});
    }

    // A widget lies by its anchors, wherever the holder has its pivot.
    if (const Frame* authored = character.GetComponent<Frame>())
        Frame::Of(copy).SetAnchoredPosition(authored->AnchoredPosition());
    else if (parent && parent->GetComponentAbove<Frame>()) SpriteFigure::StandInParent(copy);
    else DeativateComponent<SpriteFigure>(copy);
    // Last, so that the copy appears with its place and scale already set.
    copy.SetActive(true);
    return copy;
}
