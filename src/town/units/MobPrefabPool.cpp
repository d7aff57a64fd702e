#include "town/units/MobPrefabPool.h"

#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "engine/scene/Pool.h"
#include "engine/ui/Frame.h"
#include "presentation/behaviours/IDisableInGUI.h"

FIELDS(MobPrefabPool, prefabDefault, firstAnimation)

static Pool& SharedCopies() { return Pool::Get("portraits"); }

SceneObject* MobPrefabPool::Init(const SceneObject* character, std::string_view animation) {
    if (!character) return nullptr;
    Deinit();
    current = SharedCopies().Spawn(*character, GetObject().Position(), GetObject().Rotation(), &GetObject());
    // A widget lies by its anchors, wherever the holder has its pivot.
    if (const Frame* authored = character->GetComponent<Frame>())
        Frame::Of(*current).SetAnchoredPosition(authored->AnchoredPosition());
    current->SetLayerOfTree(Layer::UI);
    for (IDisableInGUI* part : current->GetComponentsBelow<IDisableInGUI>(true))
        dynamic_cast<Component&>(*part).SetEnabled(false);
    currentAnimation = animation;
    PlayAnimation();
    return current;
}

void MobPrefabPool::PlayAnimation() {
    constexpr float blendSeconds = 0.1f;
    Animator* animator = current ? current->GetComponentBelow<Animator>() : nullptr;
    if (animator && animator->HasState(currentAnimation))
        animator->CrossFadeInFixedTime(currentAnimation, blendSeconds);
}

void MobPrefabPool::Deinit() {
    if (current) SharedCopies().Despawn(current);
}
