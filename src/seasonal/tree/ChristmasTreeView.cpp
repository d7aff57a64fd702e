/*
 * Turns the tree's events into pictures and times the item effects to them. Collecting is a chain:
 * HoldBack begins an effect delay before the items are added, OnCollect moves the delayed effects
 * into currentStack and shows the box, and once no box is open CollectAnimation deals them out to
 * the presents, which release their shares as their lids come off. CutShort breaks off a show and
 * releases the shares at once; it comes before the collecting and level-up shows and when the view
 * is disabled.
 */
#include "seasonal/tree/ChristmasTreeView.h"

#include "camera/bubbles/Bubbles.h"
#include "engine/anim/Animator.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/object/Fields.h"
#include "presentation/effects/AudioController.h"
#include "presentation/effects/Effects.h"
#include "presentation/tweens/TweenScaleMulti.h"
#include "seasonal/tree/ChristmasTreePresent.h"
#include "seasonal/tree/EntityChristmasTree.h"
#include "state/items/ItemData.h"
#include "tourists/tourists/BubblePresent.h"
#include "windows/lootbox/UILootbox.h"

FIELDS(ChristmasTreeView::LevelImage, TreeLevel, StayAnim, CompleteAnim, HappyAnim)
FIELDS(ChristmasTreeView, TreeAnim, Images, Presents, LevelUpEffects)

void ChristmasTreeView::OnWake() {
    bodyScale = TreeAnim->GetObject().LocalScale();
    // One entry for each present object, so an index into Presents serves for both lists.
    takings.resize(Presents.size());
    SetPresentsShown(false);
}

void ChristmasTreeView::Init(EntityBase* entity, EntityData&) {
    Tree = dynamic_cast<EntityChristmasTree*>(entity);
    // On another player's tree no handler is added, so the view doesn't react to its events.
    if (!Tree || !Player::IsCurrent(Tree->GetPlayer())) return;
    Tree->OnRewardReady.Add<&Self::UpdateReward>(this);
    Tree->OnRewardReady.Add<&Self::RefreshBubble>(this);
    Tree->OnBeforeRewardCollected.Add<&Self::HoldBack>(this);
    Tree->OnRewardCollected.Add<&Self::OnCollect>(this);
    Tree->OnLevelUp.Add<&Self::OnLevel>(this);
    Tree->OnLevelUp.Add<&Self::RefreshBubble>(this);
    Tree->OnProduceBegin.Add<&Self::RefreshBubble>(this);
    // A present that only waits for its turn takes a place too.
    Tree->OnDecorationUsed.Add<&Self::OnDecorationUsed>(this);
    PlayerItems::ItemsUpdatedEventGlobal.Add<&Self::OnItemsUpdated>(this);
    WindowBase::OnClosed.Add<&Self::OnWindowClosed>(this);
    RefreshBubble();
    // Must be set before UpdateReward, which picks the look by it.
    treeLevelVisual = Tree->GetCurrentLevel();
    UpdateReward();
}

// The counters wait for what is held back.
void ChristmasTreeView::OnDisable() {
    // CutShort releases the shares already dealt out; what still waits for the box to close is
    // released after it.
    CutShort();
    if (currentStack) PlayerItems::EffectDelayExecute(*std::exchange(currentStack, std::nullopt));
}

// The look

const ChristmasTreeView::LevelImage* ChristmasTreeView::LookOf(int level) const {
    const LevelImage* look = nullptr;
    // The last match wins, which relies on the rising order: with looks for 1, 3 and 5, level 4
    // gets that of 3. Below the first there is none, and Play then does nothing.
    for (const LevelImage& image : Images)
        if (image.TreeLevel <= level) look = &image;
    return look;
}

void ChristmasTreeView::Play(const StringHashed LevelImage::*state) {
    if (const LevelImage* look = LookOf(treeLevelVisual)) TreeAnim->Play(look->*state);
}

void ChristmasTreeView::ShowLook() { Play(Tree->RewardReady() ? &LevelImage::CompleteAnim : &LevelImage::StayAnim); }

// The bubble: a decoration can be hung

void ChristmasTreeView::RefreshBubble() {
    BubbleNode* anchor = Tree->GetBubbleNode();
    // Hidden in any case, so the conditions below decide only whether a new one is shown.
    Bubbles::HideAll(anchor);
    const auto isHeld = [](const EntityChristmasTree::PresentJob& job) {
        return PlayerItems::Current()->ItemCount(job.PresentType) >= 1;
    };
    if (!Tree->GotAvailiableSlot() || std::ranges::none_of(Tree->Presents, isHeld)) return;
    if (auto* bubble = Bubbles::BPrefab<BubblePresent>()) Bubbles::ShowCustom(anchor, {bubble});
}

void ChristmasTreeView::OnItemsUpdated(Player&, int id, double) {
    if (Tree && Tree->FindJob(id)) RefreshBubble();
}

// The presents under the tree

void ChristmasTreeView::UpdateReward() {
    ShowLook();
    // A reveal still under way could switch the presents the other way, so it ends first.
    presentRoutine.Stop();
    const bool visible = Tree->RewardReady();
    // While the view is inactive, the presents are switched at once instead of 0.1 seconds apart.
    if (IsActiveAndEnabled()) return StartRoutine(presentRoutine, ShowPresents(visible));
    SetPresentsShown(visible);
}

void ChristmasTreeView::SetPresentsShown(bool shown) {
    for (ChristmasTreePresent* present : Presents)
        if (present) present->GetObject().SetActive(shown);
}

Routine ChristmasTreeView::ShowPresents(bool visible) {
    for (size_t i = 0; i < Presents.size(); ++i) {
        Presents[i]->GetObject().SetActive(visible);
        co_await Seconds(0.1f);
    }
}

// Opening them

void ChristmasTreeView::HoldBack(const ItemList&, int) { PlayerItems::EffectDelayBegin(); }

// Ends the delay that HoldBack began, so the two events must come in pairs. Several presents
// opened by one tap add up in currentStack.
void ChristmasTreeView::OnCollect(const ItemList& items, int index) {
    constexpr double currencyInAPiece = 300;
    PlayerItems::EffectStack gains = PlayerItems::EffectDelayEnd();
    for (PlayerItems::OnItemUpdateStack& gain : gains)
        if (const ItemData* kind = Item(gain.ID, 0).Data(); kind && kind->Settings().IsCurrency)
            gain.Count = std::max(1.0, gain.Count / currencyInAPiece);
    if (!currentStack) currentStack.emplace();
    std::ranges::move(gains, std::back_inserter(*currentStack));
    UILootbox::Show({.Level = BoxLevel(index),
                     .ItemList = items,
                     .PlayDropEffect = false,
                     .OnCollect = {this, [this] { OnBoxCollected(); }}},
                    /*inQueue*/ false, RewardOwner::ChristmasTree);
    OnBoxCollected();  // the window may have been refused
}

// Perhaps on somebody else's box, which was left over and came first.
void ChristmasTreeView::OnWindowClosed(WindowBase& window) {
    if (dynamic_cast<UILootbox*>(&window)) OnBoxCollected();
}

// Reached from the box's callback, from a closing window and straight from OnCollect. The first
// call that finds no box open takes the stack, and later ones find it empty.
void ChristmasTreeView::OnBoxCollected() {
    const auto* window = WindowBase::FindElement<UILootbox>();
    if ((window && window->IsOpened()) || !currentStack) return;
    // Shares of the last show go out before Share adds new ones to the same lists.
    CutShort();
    StartRoutine(treeRoutine, CollectAnimation(*std::exchange(currentStack, std::nullopt)));
}

// A loss stays among the effects, and goes to the tree. Everything else is dealt out to the presents.
void ChristmasTreeView::Share(PlayerItems::EffectStack& effects) {
    // Goes backwards because entries are erased on the way, which would shift the indices still to
    // come. `next` carries over from one effect to the following, so small gains spread over the
    // presents instead of piling up on the first.
    for (size_t i = effects.size(), next = 0; i-- > 0;) {
        PlayerItems::OnItemUpdateStack& effect = effects[i];
        if (effect.Count < 0) {
            effect.Object = &TreeAnim->GetObject();
            continue;
        }
        // Seven pieces over three presents make portions of 3, 3 and 1; two pieces make 1 and 1,
        // and the third present gets none.
        const double chunk = std::ceil(float(effect.Count) / float(Presents.size()));
        for (double whole = std::trunc(effect.Count); whole > 0; whole -= chunk, next = (next + 1) % Presents.size())
            takings[next].gains.push_back({effect.ID, std::min(whole, chunk), &Presents[next]->GetObject(),
                                           DisplayType::Drop, effect.IsFirstItem});
        // Its portions are in takings now, so only losses remain for the caller.
        effects.erase(effects.begin() + ptrdiff_t(i));
    }
}

Routine ChristmasTreeView::CollectAnimation(PlayerItems::EffectStack effects) {
    constexpr Vector3 cheer[] = {{1, 1, 1},          {1.2f, 0.9f, 1.2f},    {1.15f, 0.95f, 1.15f},
                                 {1.1f, 1.1f, 1.1f}, {1.05f, 1.05f, 1.05f}, {1, 1, 1}};
    Play(&LevelImage::HappyAnim);
    SetPresentsShown(true);  // also when those of an earlier show have just gone
    Share(effects);
    // Just the losses are left here, and they play before the first present opens.
    PlayerItems::EffectDelayExecute(std::move(effects));
    co_await Seconds(0.4f);
    Effects::Play(GetObject().Position(), "Confetti");
    co_await Seconds(0.3f);
    TweenScaleMulti::Begin(TreeAnim->GetObject(), 1, bodyScale, cheer);
    for (size_t i = 0; i < Presents.size(); ++i) {
        // The openings overlap: each starts 0.2 seconds after the one before and goes on in its
        // own routine, so the tree's look changes back without waiting for the last.
        StartRoutine(takings[i].routine, Take(i));
        co_await Seconds(0.2f);
    }
    ShowLook();
}

void ChristmasTreeView::PlayGains(size_t index) {
    // Emptied as it is handed over, so a CutShort after the lid is off doesn't play the share
    // again.
    if (!takings[index].gains.empty()) PlayerItems::EffectDelayExecute(std::exchange(takings[index].gains, {}));
}

Routine ChristmasTreeView::Take(size_t index) {
    constexpr Vector3 vanish[] = {{1, 1, 1},          {1.2f, 0.9f, 1.2f}, {1.15f, 0.95f, 1.15f},
                                  {1.1f, 1.1f, 1.1f}, {1, 1, 1},          {0, 0, 0}};
    ChristmasTreePresent& present = *Presents[index];
    const RoutineHandle opening = present.OpenUp();
    while (opening.IsRunning()) co_await NextFrame();
    AudioController::Play("boxPick");
    PlayGains(index);
    co_await Seconds(1);
    SceneObject& body = present.TransformTarget ? *present.TransformTarget : present.GetObject();
    TweenScaleMulti::Begin(body, 0.5f, StageTween::RestScale(body), vanish);
    // As long as the tween, so the present has shrunk to nothing before it is hidden.
    co_await Seconds(0.5f);
    Effects::Play(present.GetObject().Position());
    // Switching it off and on again runs its OnEnable, which brings back the scale and the lid.
    present.GetObject().SetActive(false);
    // Others may have become ready meanwhile, or found no room.
    if (Tree->RewardReady()) present.GetObject().SetActive(true);
}

void ChristmasTreeView::CutShort() {
    // The results of Stop are gathered because the presents are reset only when a show was broken
    // off; otherwise a reveal that is running would be disturbed.
    bool wasRunning = treeRoutine.Stop();
    // A tween of no length takes the place of one that may be halfway, and puts the body back to
    // bodyScale.
    if (TreeAnim && TreeAnim->GetComponent<TweenScaleMulti>())
        TweenScaleMulti::Begin(TreeAnim->GetObject(), 0, bodyScale, {Vector3(1)});
    for (size_t i = 0; i < takings.size(); ++i) {
        wasRunning |= takings[i].routine.Stop();
        // Also for presents whose Take hasn't started yet.
        PlayGains(i);
    }
    if (wasRunning) SetPresentsShown(Tree && Tree->RewardReady());
}

// A new level

void ChristmasTreeView::OnLevel(int level) {
    // The new level is stored even when the look stays. With looks for 1, 3 and 5, going from 3 to
    // 4 shows nothing, while 4 to 5 plays the show.
    if (LookOf(level) != LookOf(std::exchange(treeLevelVisual, level))) {
        CutShort();
        StartRoutine(treeRoutine, LevelUpAnimation());
    }
}

Routine ChristmasTreeView::LevelUpAnimation() {
    constexpr Vector3 shrink[] = {{1, 1, 1},          {1.2f, 0.9f, 1.2f}, {1.15f, 0.95f, 1.15f},
                                  {1.1f, 1.1f, 1.1f}, {1, 1, 1},          {0.25f, 0.25f, 0.25f}};
    constexpr Vector3 grow[] = {{0.25f, 0.25f, 0.25f}, {0.9f, 1.2f, 0.9f}, {1.05f, 0.95f, 1.05f}, {1, 1, 1}};
    SceneObject& body = TreeAnim->GetObject();
    for (ParticleSystem* effect : LevelUpEffects) effect->Play();
    co_await Seconds(3);
    TweenScaleMulti::Begin(body, 0.5f, bodyScale, shrink);
    // Five puffs, from height 4 down to 0, take the 0.5 seconds of the shrinking. The look then
    // changes while the body is at a quarter of its size, where `grow` sets in.
    for (float height = 4; height >= 0; --height) {
        Effects::Play(body.Position() + AxisUp * height);
        co_await Seconds(0.1f);
    }
    ShowLook();
    TweenScaleMulti::Begin(body, 0.2f, bodyScale, grow);
}
