/*
 * Turns the state of a pet into what its home shows: food put out, animations, and bubbles for
 * care, countdown and reward. Init draws the present state and, for the current player's own pet,
 * subscribes to the events that all pets share, so the handlers of those events first compare the
 * pet with the owner. Strokes go the other way: Swipe finds newly touched targets and tells the
 * pet, whose change comes back through OnMetricChanged. Delayed bubbles share one handle,
 * nextBubble, so a newer state cancels the one still waiting.
 */
#include "side_features/pet/TamagochiViewController.h"

#include "camera/bubbles/BubbleNode.h"
#include "camera/bubbles/ExBubbleIcon.h"
#include "core/language/Language.h"
#include "core/time/Clocks.h"
#include "core/time/Delay.h"
#include "engine/anim/Animator.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/scene/BoxCollider.h"
#include "engine/system/Log.h"
#include "engine/ui/Text.h"
#include "presentation/effects/Effects.h"
#include "side_features/pet/EntityTamagochi.h"
#include "state/items/ItemData.h"
#include "state/player/Player.h"
#include "town/units/Unit.h"

FIELDS(TamagochiViewController::MetricsAnimation, name, animation)
FIELDS(TamagochiViewController::VisibleItem, item, Activate, Deactivate, usePuff, PuffNameEnabled, PuffNameDisabled)
FIELDS(TamagochiViewController::SwipeTarget, collider)
FIELDS(TamagochiViewController, animator, animations, rewardAnimation, visibleItems, timeBubble, timeBubbleText,
       rewardIcon, caressIcon, targets, townUnit)

static constexpr float BubbleDelay = 1;

void TamagochiViewController::Init(EntityBase* entity, EntityData&) {
    auto* pet = dynamic_cast<EntityTamagochi*>(entity);
    if (!pet) return;
    owner = pet;
    // A pooled view has had others before.
    nextBubble.Stop();
    if (timeBubble) timeBubble->SetActive(false);
    if (!animator) Log::Error("A pet's view needs its animator", this);
    if (targets.empty() || !std::ranges::all_of(targets, [](const SwipeTarget& target) { return target.collider; }))
        Log::Error("A pet's view needs targets for strokes, each with a collider", this);

    // This comes before the check of the player, so a friend's pet also shows the food it has had.
    for (MetricSettings* metric : pet->Metrics()) OnMetricChanged(*pet, *metric);
    // Nobody cares for a friend's.
    if (!Player::IsCurrent(pet->GetPlayer())) return;
    Subscribe();
    if (pet->RewardIsReady()) OnRewardReady(*pet);
    else if (pet->RewardIsGenerating() && timeBubble) ShowTimeBubble(*pet);
    else ShowCareBubble();
}

void TamagochiViewController::Subscribe() {
    // Init runs again when the view is reused, so the handlers are added with AddOnce and don't
    // pile up.
    if (timeBubble && timeBubbleText) Clocks::OnTick.AddOnce<&Self::ShowTimeLeft>(this);
    EntityTamagochi::OnRewardTaked.AddOnce<&Self::OnRewardTaken>(this);
    EntityTamagochi::OnMetricsStateChanged.AddOnce<&Self::OnMetricChanged>(this);
    EntityTamagochi::OnRewardReady.AddOnce<&Self::OnRewardReady>(this);
    EntityTamagochi::OnRewardGenerationStart.AddOnce<&Self::ShowTimeBubble>(this);
}

// Needs

void TamagochiViewController::OnMetricChanged(EntityTamagochi& pet, MetricSettings& metric) {
    if (&pet != owner) return;
    // Strokes don't change what has been eaten, so the food in the home is left alone for them. A
    // food need refreshes each visible item, not just the one that was fed.
    if (!metric.isSwipeType)
        for (VisibleItem& shown : visibleItems) shown.SetState(shown.item && pet.ItemPresent(shown.item->id));
    const auto found = std::ranges::find(animations, metric.type, &MetricsAnimation::name);
    if (found == animations.end()) return;
    if (townUnit) townUnit->Stop();
    if (animator) animator->SetTrigger(found->animation);
}

static void SetShown(const std::vector<Ref<SceneObject>>& objects, bool shown, std::string_view puff) {
    for (SceneObject* object : objects) {
        if (!object) continue;
        object->SetActive(shown);
        if (!Trim(puff).empty()) Effects::Play(object->Position(), puff);
    }
}

void TamagochiViewController::VisibleItem::SetState(bool isFull) {
    // The exchange stores the new state and compares it with the old one in a single step, so a
    // puff plays only on a change. The objects themselves are set each time, which puts a reused
    // view right even when the state is the same.
    const bool puffs = std::exchange(activeMode, isFull) != isFull && usePuff;
    SetShown(Activate, isFull, puffs ? PuffNameEnabled : "");
    SetShown(Deactivate, !isFull, puffs ? PuffNameDisabled : "");
}

void TamagochiViewController::Swipe(const SceneObject* object) {
    for (SwipeTarget& target : targets) {
        // A target counts again only after the finger has left it. Frames over A, A, B, A make
        // three strokes: the second A is still the same touch, while B frees A for the last one.
        // With no object under the finger all targets are freed.
        if (!object || !target.collider || object != &target.collider->GetObject()) target.Leave();
        else if (target.Swipe() && owner) owner->MakeSwipe();
    }
}

// Bubbles

BubbleNode* TamagochiViewController::GetBubbleNode() const { return owner ? owner->GetBubbleNode() : nullptr; }

void TamagochiViewController::ShowBubble(const std::string& key, const BubbleType& type, Sprite* icon) {
    if (::BubbleNode* node = GetBubbleNode()) bubble = ExBubbleIcon::Icon(node->GroupAdd(key), icon, type);
}

void TamagochiViewController::ShowCareBubble() {
    if (caressIcon) ShowBubble("care", BubbleType::Drop, caressIcon);
}

// Not one that takes its place meanwhile.
void TamagochiViewController::HideBubble() {
    // The capture empties the field now, while the hiding happens in the delayed call. A bubble
    // that is shown in between is stored in the field and stays, since the call knows only the old
    // one.
    Delay::Call({this, [hidden = std::exchange(bubble, nullptr)] {
                     if (hidden) Bubbles::Hide(hidden->Owner());
                 }});
}

void TamagochiViewController::OnRewardReady(EntityTamagochi& pet) {
    if (&pet != owner) return;
    // A care bubble may still be waiting from OnRewardTaken; left running, it would come up after
    // the reward's.
    nextBubble.Stop();
    if (timeBubble) timeBubble->SetActive(false);
    if (timeBubbleText) timeBubbleText->SetText("-1");
    ShowBubble("reward", BubbleType::Icon, rewardIcon);
}

void TamagochiViewController::OnRewardTaken(EntityTamagochi& pet, const ItemList&) {
    if (&pet != owner) return;
    if (animator) animator->SetTrigger(rewardAnimation);
    HideBubble();
    nextBubble.Stop();
    // If a new timer starts within this delay, ShowTimeBubble stops the handle and the countdown
    // comes instead of the care bubble.
    nextBubble = CallTimeout([this] { ShowCareBubble(); }, BubbleDelay);
}

// Also in place of the bubble that asks for care: after a reward all needs may still be met.
void TamagochiViewController::ShowTimeBubble(EntityTamagochi& pet) {
    if (&pet != owner) return;
    HideBubble();
    nextBubble.Stop();
    if (!timeBubble) return;
    nextBubble = CallTimeout(
        [this] {
            // Asked only now, after the delay, because the timer may have run out or been ended
            // meanwhile; then the bubble stays hidden.
            timeBubble->SetActive(IsCountingDown());
            ShowTimeLeft();
        },
        BubbleDelay);
}

bool TamagochiViewController::IsCountingDown() const {
    // RewardIsGenerating stays true after the time has run out, so the clock must be compared too.
    // Ready at 1000, a clock of 940 leaves 60 to show, 1000 still shows zero, and 1001 ends the
    // countdown.
    return owner && owner->RewardIsGenerating() && owner->RewardReadyTime() >= Clocks::Time();
}

void TamagochiViewController::ShowTimeLeft() {
    // The bubble is used without a null check: Subscribe adds this to the clock only if there is
    // one, and ShowTimeBubble returns early without it.
    if (!timeBubble->IsActive() || !timeBubbleText) return;
    if (IsCountingDown())
        timeBubbleText->SetText(Language::SecToTime(double(owner->RewardReadyTime() - Clocks::Time())));
    else timeBubble->SetActive(false);
}
