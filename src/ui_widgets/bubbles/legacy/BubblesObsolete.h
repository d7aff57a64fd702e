#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Sprite;
}
class AnimalBubble;
class Bubble;
class BubbleButton;
class BubbleFill;
class BubbleGroup;
class BubbleIcon;
class BubbleText;
class EntityYard;
struct Icons;

// The older factory of bubbles, with templates of its own. Today's game doesn't use it, but Bubbles. It needs its
// instance in the scene, and gives null where that has no template.
class BubblesObsolete : public Component {
    OBJECT(BubblesObsolete, Component)
public:
    // A sprite, or a shared icon.
    struct Picture {
        Picture(Sprite* sprite) : sprite(sprite) {}
        Picture(const Icons& icon);
        Sprite* sprite;
    };

    // Copies that stand in no group yet.
    static Bubble* BClock();
    static ::BubbleText* BText(float bonus);
    static Bubble* BZzz(float period, float scale);
    static BubbleIcon* BIcon(Picture icon, Callback<> onClick = {});
    static BubbleIcon* BDrop(Picture icon, Callback<> onClick = {});
    static BubbleIcon* BButton(Picture icon, Callback<> onClick = {});
    static BubbleIcon* BCustom(Picture icon, Callback<> onClick = {});
    static BubbleFill* BProgress(float progress);
    static BubbleFill* BProgress(Event<float>& progress);
    static ::AnimalBubble* BAnimal(EntityYard* yard);
    static Bubble* BSmile();
    static Bubble* BPrefab(const SceneObject* original);

    // These two give the group that is there already, if any.
    static BubbleGroup* ShowCancel(SceneObject* root, Callback<> onCancel);
    static BubbleGroup* ShowConfirm(SceneObject* root, Callback<> doFlip);
    static void HideConfirm(SceneObject* root);
    static BubbleGroup* ShowIcon(SceneObject* root, Picture icon, Callback<> onConfirm = {});
    static BubbleGroup* ShowIcon(SceneObject* root, Picture icon, float destroyIn, Callback<> onConfirm = {});
    static void HideIcon(SceneObject* root);
    static SceneObject* ShowShine(SceneObject* root);
    static SceneObject* GetShine();

    // The left and the right one, where exactly two icon bubbles are shown.
    static BubbleButton* GetConfirmBubble(SceneObject* root) { return ButtonOfPair(root, 1); }
    static BubbleButton* GetCancelBubble(SceneObject* root) { return ButtonOfPair(root, 0); }

    void OnWake() override { instance = this; }

private:
    static BubbleButton* ButtonOfPair(SceneObject* root, size_t fromRight);

    static inline Ref<BubblesObsolete> instance;

    Ref<SceneObject> BubbleIconPrefab, BubbleProgressPrefab, BubbleCustomButtonPrefab, BubbleButtonIconPrefab,
        ZzzBubblePrefab, BubbleSmile, BubbleShinePrefab, BubbleText, BubbleDropPrefab, BubbleClock, AnimalBubble;
};
