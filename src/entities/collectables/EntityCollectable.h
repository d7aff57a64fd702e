#pragma once

#include "state/entities/EntityBase.h"
#include "state/items/PlayerItems.h"

class ComponentAnimatorData;

enum class CollectResult : int32_t {
    Success,
    StorageError,       // vetoed, or the drop doesn't fit
    RequiredItemError,  // the player lacks the tool
    UnknownError,       // not now: it is being collected, is a living plant, is gone, or is a friend's
};

// What the player removes from the map, mostly with a tool. Each collect gives the drop and takes a life:
//
//     "behaviour": { "is": "EntityGarbage", "itemRequired": "axe", "livesMax": 3,
//                    "DroppedItems": [ { "item": "coins", "count": 10 } ] }
//
// Items change hands at once. What is seen of the drop, and the entity's end, wait for the animation.
class EntityCollectable : public EntityBase {
    OBJECT(EntityCollectable, EntityBase)
public:
    // One "no" refuses the collect. The flag tells that the drop would ignore a full storage.
    static inline Hook<bool(EntityCollectable&, bool)> OnCollect;
    // All are asked, and the last answer counts.
    static inline Hook<std::optional<Routine>(EntityCollectable&)> OnCollectAnimation;
    // The life is taken; the animation has only begun.
    static inline Event<EntityCollectable&> OnCollected;
    // Also after a collect without an animation.
    Event<> OnCollecAnimationComplete;

    std::vector<ItemLight> DroppedItems;
    bool AutoDestroy = true;  // with its last life

    // Whether a collect spends the tool. If not, the window shows the free icon.
    bool UseItem() const { return useItem; }
    Sprite* FreeItemIcon() const;
    virtual ItemData* ItemRequired() const;
    virtual void SetItemRequired(ItemData* value);

    uint8_t LivesMax() const { return livesMax; }
    void SetLivesMax(uint8_t value) { livesMax = value; }
    // A kind's template has all of them.
    uint8_t Lives() const { return lives.value_or(livesMax); }
    virtual void SetLives(uint8_t liveCount) { lives = liveCount; }
    void ForceLivesRemove() { SetLives(0); }

    const RoutineHandle& CurrentAnimation() const { return currentAnimation; }
    virtual bool IsCollectable() const { return true; }
    virtual bool CanCollect() const;
    // Forced, no tool is needed or spent. Without a tool it is the required one. A refusal changes nothing.
    virtual CollectResult Collect(bool forced, const ItemData* tool = nullptr);
    // Only adds the drop, all or nothing.
    virtual bool TryCollect(bool forced);
    // Its cells are free at once, while its view shrinks away.
    virtual void DestroySelf();
    virtual void CollectLivesChange();
    // Whether the tap is used up.
    bool OnTap(bool isSelf);

    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

protected:
    void Init() override;
    void OnDestroy(bool isClearing) override;

    // None to finish at once.
    virtual std::optional<Routine> CollectAnimation();
    // Whether saves keep it after the collect that took its last life.
    virtual bool IsSavedWhenSpent() const { return false; }

    bool IsOutOfReach() const;
    // None when the collect is forced, or there is no such thing.
    const ItemData* ToolInPlay(bool forced, const ItemData* offered) const;
    bool LacksTool(const ItemData* tool) const;
    void SpendTool(const ItemData* tool);

    // The entity's own component, which stays readable as long as it does; a kind need not have it.
    ComponentAnimatorData* anims = nullptr;

private:
    Routine CompleteCollection(Routine animation);
    void FinishCollect();
    void ShowDrop();

    bool useItem = true;
    Ref<ItemData> itemRequired;
    Ref<Sprite> freeItemIcon;
    uint8_t livesMax = 1;

    std::optional<uint8_t> lives;
    RoutineHandle currentAnimation;
    PlayerItems::EffectStack unshownDrop;
};
