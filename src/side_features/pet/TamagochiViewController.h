#pragma once

#include "camera/bubbles/BubbleType.h"
#include "engine/scene/Component.h"
#include "side_features/pet/MetricSettings.h"
#include "state/entities/IEntityView.h"

namespace Engine {
class Animator;
class BoxCollider;
class Sprite;
class Text;
}
class BubbleIcon;
class BubbleNode;
class EntityTamagochi;
class Unit;

// In a pet's view: what it has been given, how it likes that, and the bubbles that ask for care, count down and offer
// the present. A finger finds the nearest collider, so the targets for strokes stand before the pet's own.
class TamagochiViewController : public Component, public IEntityView {
    OBJECT(TamagochiViewController, Component)
public:
    struct MetricsAnimation {
        RECORD(MetricsAnimation)
        MetricSettings::Metric name = MetricSettings::Metric::Hunger;
        std::string animation;  // a trigger
    };

    // What the pet's home shows while it has had enough of a food.
    struct VisibleItem {
        RECORD(VisibleItem)
        void SetState(bool isFull);

        Ref<ItemData> item;
        std::vector<Ref<SceneObject>> Activate, Deactivate;
        bool activeMode = false;
        bool usePuff = true;
        std::string PuffNameEnabled = "Puff", PuffNameDisabled = "Puff";
    };

    struct SwipeTarget {
        RECORD(SwipeTarget)
        // Whether the finger has just come onto it.
        bool Swipe() { return !std::exchange(touch, true); }
        void Leave() { touch = false; }

        Ref<BoxCollider> collider;
        bool touch = false;
    };

    void Init(EntityBase* entity, EntityData& kind) override;

    ::BubbleNode* GetBubbleNode() const;
    // In each frame of a caress, with what is under the finger, or none. Each coming onto a target is one stroke.
    void Swipe(const SceneObject* object);

protected:
    virtual void ShowTimeBubble(EntityTamagochi& pet);
    virtual void OnRewardReady(EntityTamagochi& pet);
    virtual void ShowBubble(const std::string& key, const BubbleType& type, Sprite* icon);

private:
    void Subscribe();
    void OnMetricChanged(EntityTamagochi& pet, MetricSettings& metric);
    void OnRewardTaken(EntityTamagochi& pet, const ItemList& rewards);
    void ShowCareBubble();
    void HideBubble();
    void ShowTimeLeft();
    bool IsCountingDown() const;

    Ref<Animator> animator;
    std::vector<MetricsAnimation> animations;
    std::string rewardAnimation = "Happy";
    std::vector<VisibleItem> visibleItems;
    Ref<SceneObject> timeBubble;
    Ref<Text> timeBubbleText;
    Ref<Sprite> rewardIcon, caressIcon;
    std::vector<SwipeTarget> targets;
    Ref<Unit> townUnit;

    Ref<EntityTamagochi> owner;
    Ref<BubbleIcon> bubble;
    RoutineHandle nextBubble;
};
