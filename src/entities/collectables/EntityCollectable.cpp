/*
 * Takes a collect from the tap to the entity's end. Collect checks the tool, gives the drop,
 * spends the tool and takes a life, all at once. The item effects wait in unshownDrop until
 * FinishCollect shows them, directly or through CompleteCollection after the animation. While
 * currentAnimation is set, no other collect can begin.
 */
#include "entities/collectables/EntityCollectable.h"

#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "presentation/tweens/TweenScaleMulti.h"
#include "state/entities/ComponentAnimatorData.h"
#include "state/items/ItemData.h"
#include "ui_widgets/messages/SoaringText.h"
#include "world/objects/ComponentMapObjectData.h"

// The lives left aren't among these: Init fills them from livesMax, and saves carry them as "lv".
FIELDS(EntityCollectable, useItem, itemRequired, freeItemIcon, livesMax, DroppedItems, AutoDestroy)

void EntityCollectable::Init() {
    EntityBase::Init();
    lives = livesMax;
    anims = GetData<ComponentAnimatorData>();
    if (auto* map = GetData<ComponentMapObjectData>()) map->OnSelectFirst.AddOnce<&EntityCollectable::OnTap>(this);
}

// The counters still wait for the drop, unless a load sets them anew.
void EntityCollectable::OnDestroy(bool isClearing) {
    // A stopped animation never reaches FinishCollect, so the drop that is still waiting has to be
    // shown here.
    currentAnimation.Stop();
    if (!isClearing) ShowDrop();
}

Sprite* EntityCollectable::FreeItemIcon() const { return freeItemIcon; }
ItemData* EntityCollectable::ItemRequired() const { return itemRequired; }
void EntityCollectable::SetItemRequired(ItemData* value) { itemRequired = value; }

bool EntityCollectable::OnTap(bool isSelf) {
    constexpr float messageSeconds = 1;
    if (!isSelf) return true;
    const ItemData* tool = useItem ? ItemRequired() : nullptr;
    // With a tool of level 5, a player of level 4 gets the message and the tap is used up; from
    // level 5 on the tap goes further.
    if (!tool || GetPlayer()->Level() >= tool->Level) return false;
    SoaringText::ShowLocked(tool->Name(), tool->Level, messageSeconds);
    return true;
}

// The tool

const ItemData* EntityCollectable::ToolInPlay(bool forced, const ItemData* offered) const {
    // Force outranks an offered tool, and that outranks the required one.
    return forced ? nullptr : offered ? offered : ItemRequired();
}

bool EntityCollectable::LacksTool(const ItemData* tool) const {
    // Has the same conditions as SpendTool, so a tool is spent only where its presence was
    // checked.
    return useItem && tool && !PlayerItems::Get(GetPlayer())->CanRemoveItem(tool->id, 1);
}

void EntityCollectable::SpendTool(const ItemData* tool) {
    if (useItem && tool) PlayerItems::Get(GetPlayer())->RemoveItem(tool->id, 1, ViewGameObject());
}

// Collecting

bool EntityCollectable::CanCollect() const { return !currentAnimation && !LacksTool(ItemRequired()); }

bool EntityCollectable::IsOutOfReach() const {
    return currentAnimation || IsDestroyed() || !Player::IsCurrent(GetPlayer());
}

CollectResult EntityCollectable::Collect(bool forced, const ItemData* tool) {
    if (IsOutOfReach()) return CollectResult::UnknownError;
    tool = ToolInPlay(forced, tool);
    if (LacksTool(tool)) return CollectResult::RequiredItemError;

    // Up to EffectDelayEnd the items change hands but their effects are held back. No path may
    // leave in between, or the delay would stay open.
    PlayerItems::EffectDelayBegin();
    // Only an unforced collect of a kind that uses a tool but names none can fail for lack of
    // storage.
    const bool force = forced || tool || !useItem;
    // A veto comes before the drop is added, so there is nothing to take back.
    const bool taken = OnCollect.All(true, *this, force) && TryCollect(force);
    PlayerItems::EffectStack changes = PlayerItems::EffectDelayEnd();
    if (!taken) return CollectResult::StorageError;
    unshownDrop = std::move(changes);
    // Spent only after the drop is in, so a refused collect costs no tool.
    SpendTool(tool);

    // A listener may have destroyed the entity during the drop, and then there is nothing left to
    // animate.
    std::optional<Routine> animation = IsDestroyed() ? std::nullopt : CollectAnimation();
    if (animation) StartRoutine(currentAnimation, CompleteCollection(std::move(*animation)));
    CollectLivesChange();
    OnCollected(*this);
    // With three lives this happens at the third collect. From then on saves leave the entity out,
    // although it stays on the map until its animation ends.
    if (Lives() == 0 && !IsSavedWhenSpent()) SetTemporary(true);
    if (!animation) FinishCollect();
    return CollectResult::Success;
}

bool EntityCollectable::TryCollect(bool forced) {
    // A kind without a drop can't fail for storage.
    return DroppedItems.empty() ||
           PlayerItems::Current()->AddItems(ItemLight::AsItems(DroppedItems), ViewGameObject(),
                                            forced ? ProcessMethod::NoCheck : ProcessMethod::Reject, DisplayType::Drop);
}

// Stops at zero: one less than that would become 255 in a uint8_t.
void EntityCollectable::CollectLivesChange() { lives = uint8_t(std::max(Lives() - 1, 0)); }

std::optional<Routine> EntityCollectable::CollectAnimation() {
    std::optional<Routine> last;
    // A later subscriber that answers none also wipes out an earlier one's animation.
    OnCollectAnimation.ForEach([&](std::optional<Routine> answer) { last = std::move(answer); }, *this);
    return last;
}

Routine EntityCollectable::CompleteCollection(Routine animation) {
    // On its own, so that the collect ends also when it fails.
    RoutineHandle playing = StartRoutine(std::move(animation));
    // However short it is, the life has to be taken first.
    co_await NextFrame();
    co_await playing;
    // Cleared before finishing; otherwise listeners could not begin the next collect, and the
    // check in FinishCollect would keep a spent entity from being destroyed.
    currentAnimation = {};
    FinishCollect();
}

void EntityCollectable::FinishCollect() {
    ShowDrop();
    // The drop is shown even for a destroyed entity, but its listeners hear nothing more.
    if (IsDestroyed()) return;
    OnCollecAnimationComplete();
    // A listener may have begun the next collect.
    if (Lives() == 0 && AutoDestroy && !currentAnimation) DestroySelf();
}

void EntityCollectable::ShowDrop() {
    // The view may have changed or gone since the collect, so the effects get the present one.
    for (auto& change : unshownDrop) change.Object = ViewGameObject();
    // Emptied before the effects run, so a later call from OnDestroy doesn't show them twice.
    PlayerItems::EffectDelayExecute(std::exchange(unshownDrop, {}));
}

void EntityCollectable::DestroySelf() {
    constexpr float shrinkSeconds = 0.8f;
    // Taken before Destroy, which ends the entity but leaves the view for the tween. The view
    // swells to 1.1 of its size, shrinks to nothing, and is removed when the 0.8 seconds are over.
    Ref<SceneObject> leaving = ViewGameObject();
    Destroy(/*isClearing*/ false, /*removeView*/ false);
    if (!leaving) return;
    TweenScaleMulti::Begin(*leaving, shrinkSeconds, leaving->LocalScale(), {Vector3(1), Vector3(1.1f), Vector3(0)});
    Engine::Destroy(leaving, shrinkSeconds);
}

// Saving

JsonObject EntityCollectable::Serialize() {
    JsonObject json = EntityBase::Serialize();
    json.Set("lv", Lives());
    return json;
}

void EntityCollectable::Deserialize(const JsonObject& json) {
    EntityBase::Deserialize(json);
    // A save without "lv" gives full lives, and livesMax is the upper bound.
    lives = json.GetWithin("lv", livesMax, 0, livesMax);
}
