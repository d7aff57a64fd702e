/*
 * Takes the player through a room's steps in a loop. Open checks the room and loads its pictures;
 * once the view reports them loaded, OfferSteps sets out the step buttons. A tapped one leads
 * through OfferVariants to DrawPreview, whose confirm button carries a Choice to BuyItem or
 * CallVideo. After payment PickItem stores the variants and offers the steps again in the same
 * mode, which isRepeat remembers. The callbacks hold references to the RoomData and its BuildStep,
 * so this data must stay in place while the window is in use.
 */
#include "side_features/interiors/UIInterior.h"

#include "core/Messages.h"
#include "economy/pricing/Payment.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Frame.h"
#include "presentation/effects/AudioController.h"
#include "presentation/effects/EffectsImplementation.h"
#include "presentation/switching/ModeSwitcher.h"
#include "presentation/tweens/TweenAnchor.h"
#include "presentation/tweens/TweenScale.h"
#include "services/ads/AdsVostek.h"
#include "side_features/interiors/InteriorController.h"
#include "side_features/interiors/InteriorView.h"
#include "side_features/interiors/ItemVariantButton.h"
#include "side_features/interiors/UIRoomList.h"
#include "side_features/interiors/UIRoomRewardHint.h"
#include "state/items/PlayerItems.h"
#include "ui/bars/UIMultistageSlider.h"
#include "ui/lists/GUIList.h"
#include "ui/text/LocalizedText.h"
#include "ui/windows/GUIManager.h"
#include "ui_widgets/buttons/SimpleImageButton.h"
#include "ui_widgets/tiles/ItemPrefab.h"

FIELDS(UIInterior, roomView, variantButtons, stepButtons, confirm, confirmLabel, back, remake, collect, progressSlider,
       priceSwitcher, price, hint, tweener, zoom, useShortForm, unlockAdTag, unlockEffect, effectName, changeSound,
       rewardSound, effectTime, notLoadedTag, notLoadedTitleTag)

static InteriorController& Interiors() { return *InteriorController::Current(); }

static void Show(const Button& button, bool isShown) { button.GetObject().SetActive(isShown); }

// The same button serves one screen after another, so the old listeners go first; otherwise one
// tap would also run what earlier screens had set.
static void ShowWith(Button& button, Callback<> onClick) {
    button.RemoveAllListeners();
    button.AddListener(std::move(onClick));
    Show(button, true);
}

// What is done in the rooms during a visit would not be kept.
bool UIInterior::TryOpen() { return Player::IsAtHome() && Base::TryOpen(); }

void UIInterior::Open(const std::string& name) {
    const RoomData* room = InteriorData::GetRoom(name);
    // A room without progress must be started first. An unknown room, or one that can't be
    // started, closes the window.
    if (!room || (!Interiors().RoomGotProgress(name) && !Interiors().TryStartRoom(name))) return Close();
    WindowBase::Open();
    // The opening can be refused, for instance by TryOpen, and then no room is loaded.
    if (IsOpened()) LoadRoom(*room);
}

void UIInterior::LoadRoom(const RoomData& room) {
    shownRoom = &room;
    // Camera and zoom are put at rest at once, without a movement, so that a room begins whole
    // wherever the last one was left.
    tweener->SetEnabled(false);
    tweener->SetValue(defaultAnchor);
    tweener->from = defaultAnchor;
    zoom->SetEnabled(false);
    zoom->SetTweenFactor(0);
    zoom->SetCurrentValueToStart();
    HideControls();
    // Listens before the loading begins, so that a view that reports at once is heard too.
    roomView->OnRoomLoaded.AddOnce<&UIInterior::OnRoomLoaded>(this);
    roomView->LoadRoom(room);
}

void UIInterior::OnClose() {
    roomView->OnRoomLoaded.Remove<&UIInterior::OnRoomLoaded>(this);
    // Stops the buttons still to come and the timer of the reward, so that neither acts on a
    // closed window. The timer goes before GiveMissedRewards, and can't ask for the same reward
    // after it.
    StepLoading.Stop();
    collecting.Stop();
    Interiors().GiveMissedRewards();
    hint->Hide();
}

// The steps

void UIInterior::HideControls() {
    stepButtons->Clear();
    variantButtons->Clear();
    for (Button* button : {confirm.Get(), back.Get(), remake.Get()}) Show(*button, false);
    progressSlider->GetObject().SetActive(false);
    priceSwitcher->SetMode(PriceMode::Free);
}

void UIInterior::OfferSteps(const RoomData& room, bool isRemake) {
    // The handle lets OfferVariants and OnClose break off the row of buttons halfway.
    StartRoutine(StepLoading, OfferStepsAnimated(&room, isRemake));
}

Routine UIInterior::OfferStepsAnimated(const RoomData* room, bool isRemake) {
    // The back button leads here from a preview that wasn't confirmed, so the room is drawn anew
    // before anything is offered.
    roomView->DrawRoom(*room);
    ResetPosition();
    HideControls();
    isRepeat = isRemake;

    // Used twice: as the steps of the remake mode, and otherwise to tell whether the remake button
    // has anything to offer.
    const std::vector<const BuildStep*> repeatable = Interiors().GetRepeatableSteps(*room);
    std::vector<const BuildStep*> steps = repeatable;
    if (isRemake) {
        ShowBack(*room, false);
    } else {
        steps = Interiors().GetNextSteps(*room);
        // Remaking is offered when no step is left or the next one builds. While the next one
        // clears something away, the button stays hidden.
        if (!repeatable.empty() && (steps.empty() || steps[0]->majorAction.buildMode))
            ShowWith(*remake, {this, [this, room] { OfferSteps(*room, true); }});
        ShowProgress(*room);
    }

    // Up to four buttons come 0.15 s apart. More of them share 0.6 s, so six come 0.1 s apart and
    // a long row doesn't keep the player waiting.
    const float pause = steps.size() > 4 ? 0.6f / float(steps.size()) : 0.15f;
    for (int i = 0; const BuildStep* step : steps) {
        const RoomItem* item = room->GetItem(step->majorAction.item);
        // A step whose item isn't in the room gets no button. The index stays as it is, so the
        // list has no gap.
        if (!item) continue;
        auto& button = *stepButtons->GetItem<SimpleImageButton>(i++);
        button.Init({this, [this, room, step] { OfferVariants(*room, *step); }}, step->icon);
        Frame::Of(button.GetObject()).SetAnchoredPosition(item->bubbleNode);
        co_await Seconds(pause);
    }
}

void UIInterior::ShowBack(const RoomData& room, bool toRemake) {
    // The flag names the list to return to: the variants of a finished step lead back to the
    // remake list, and that list itself to the ordinary steps.
    ShowWith(*back, {this, [this, &room, toRemake] { OfferSteps(room, toRemake); }});
}

void UIInterior::ShowProgress(const RoomData& room) {
    const bool isRewarding = Interiors().RewardAvailable(room.name);
    progressSlider->GetObject().SetActive(isRewarding);
    if (!isRewarding) return;

    const int finished = Interiors().GetFinishedCount(room);
    progressSlider->Set(finished, double(room.buildOrder.size()), false);
    std::vector<float> marks;
    // Marks are fractions of the way: with 8 steps, rewards at 4 and 8 give 0.5 and 1, and 0.5
    // remains. This counts on the final reward being the last in the data.
    for (const RoomReward& reward : room.rewards)
        marks.push_back(float(reward.stepCount) / float(room.buildOrder.size()));
    if (!marks.empty()) marks.pop_back();  // the last one is the present at the end
    progressSlider->SetStages(std::move(marks));
    progressSlider->OnDelimiterClick.AddOnce<&UIInterior::StageClick>(this);

    collect->RemoveAllListeners();
    // With the reward of this count collected, the button only tells what the whole room brings.
    // Otherwise the effect plays and the reward follows after effectTime.
    if (Interiors().RewardCollected(room.name, finished)) {
        collect->AddListener({this, [this, &room] { ShowRewardHint(room); }});
    } else {
        PlayFinishEffect();
        // The steps may be offered again before the time is up; without this two timers would run.
        collecting.Stop();
        collecting = CallTimeout([this, &room] { CollectReward(room); }, effectTime);
    }
}

// The variants

void UIInterior::OfferVariants(const RoomData& room, const BuildStep& step) {
    // Buttons may still be arriving one by one, and would turn up among the variants after
    // HideControls.
    StepLoading.Stop();
    HideControls();
    // Not null here, since OfferStepsAnimated makes no button for a step without its item.
    const RoomItem* item = room.GetItem(step.majorAction.item);
    RepositionCamera(item->cameraNode);
    zoom->PlayForward();
    // A clearing step has nothing to choose. The empty name stands for it, and DrawPreview shows
    // the default variant in its place.
    if (!step.majorAction.buildMode) return DrawPreview(room, step, "");

    ShowBack(room, !Interiors().StepIncomplete(room, step));
    const std::vector<const ItemVariant*> variants = SortVatiants(room, step);
    if (variants.empty()) return;
    // A new step begins with the first of the sorted variants, a finished one with the variant
    // that stands in the room now. The pointer leads into the room's data, so it outlives the
    // sorted list.
    const std::string* selected = &variants[0]->name;
    if (!Interiors().StepIncomplete(room, step)) {
        const std::string current = Interiors().GetItemState(room.name, item->name);
        for (const ItemVariant* variant : variants)
            if (variant->name == current) selected = &variant->name;
    }
    DrawPreview(room, step, *selected);
    if (variants.size() > 1) DrawVariantButtons(room, step, *selected);
}

// The free ones first, then those for a video, then those with a price.
std::vector<const ItemVariant*> UIInterior::SortVatiants(const RoomData& room, const BuildStep& step) {
    std::vector<const ItemVariant*> variants;
    // The default variant is the old look and can't be chosen.
    for (const ItemVariant& variant : room.GetItem(step.majorAction.item)->variants)
        if (variant.name != room.defaultVariant) variants.push_back(&variant);
    // The sort is stable, so variants of one rank keep the order of the data: price, free, video,
    // free becomes free, free, video, price.
    std::ranges::stable_sort(variants, {}, [&](const ItemVariant* variant) {
        const LockedStepVariant* lock = step.ItemVariantUnlock(variant->name);
        return !lock ? 0 : lock->lockType == LockType::video ? 1 : 2;
    });
    return variants;
}

void UIInterior::DrawVariantButtons(const RoomData& room, const BuildStep& step, const std::string& selected) {
    for (int i = 0; const ItemVariant* variant : SortVatiants(room, step)) {
        // A tap draws this row again as well, which moves the mark to the chosen variant.
        auto choose = [this, &room, &step, variant] {
            DrawPreview(room, step, variant->name);
            DrawVariantButtons(room, step, variant->name);
        };
        variantButtons->GetItem<ItemVariantButton>(i++)->Init({this, choose}, Sprite::Find(variant->icon),
                                                              variant->name == selected);
    }
}

// Only shows the variant and its price; nothing is stored until the Choice gets to PickItem.
void UIInterior::DrawPreview(const RoomData& room, const BuildStep& step, const std::string& variant) {
    progressSlider->GetObject().SetActive(false);
    Show(*remake, false);
    const bool isIncomplete = Interiors().StepIncomplete(room, step);
    ShowBack(room, !isIncomplete);

    // The step's own price is due just once: a finished step costs no more than the variant's
    // lock. Cloned, because the lock's price is added to this list and the step's data must stay
    // as it is.
    ItemList cost = isIncomplete ? Item::Clones(step.price) : ItemList();
    const LockedStepVariant* lock = Interiors().ItemVariantUnlock(room.name, step, variant);
    const bool needsVideo = lock && lock->lockType == LockType::video;
    if (lock && !needsVideo) PlayerItems::AddItemsToListWithoutDuplicates(lock->price, cost);
    ShowPrice(cost, needsVideo);
    confirmLabel->SetKey(step.majorAction.buildMode ? "rooms_confirm" : "rooms_clear");
    // The Choice has its own copies of the variant and the cost, so confirming pays exactly what
    // is on the screen.
    ShowWith(*confirm, {this, [this, needsVideo, choice = Choice{room, step, variant, cost}] {
                            needsVideo ? CallVideo(choice) : BuyItem(choice);
                        }});

    roomView->DrawRoom(room);
    roomView->SetItem(room, step.majorAction.item, variant.empty() ? room.defaultVariant : variant, true);
    if (!isIncomplete) return;
    for (const BuildAction& action : step.minorActions)
        roomView->SetItem(room, action.item, action.buildMode ? room.GetMinorUpgrade(action.item) : room.defaultVariant,
                          true);
}

void UIInterior::ShowPrice(const ItemList& cost, bool needsVideo) {
    price->Clear();
    for (int i = 0; const Item& item : cost) {
        auto* tile = price->GetItem<ItemPrefab>(i++);
        if (useShortForm) tile->ShowCount(item);
        else tile->ShowNeed(item);
    }
    // Both are asked for when an unfinished step with a price is done with a variant locked behind
    // a video.
    if (needsVideo) priceSwitcher->SetMode(cost.empty() ? PriceMode::Video : PriceMode::VideoAndPrice);
    else priceSwitcher->SetMode(cost.empty() ? PriceMode::Free : PriceMode::Price);
}

// Paying

void UIInterior::BuyItem(const Choice& choice) {
    if (choice.cost.empty()) return PickItem(choice);
    // PickItem runs only from the callback, so a payment that doesn't go through leaves the
    // preview standing.
    Payment::Pay(choice.cost, {this, [this, choice] { PickItem(choice); }}, {}, &GetObject());
}

void UIInterior::CallVideo(const Choice& choice) {
    if (!AdsVostek::RewardVideoReady(unlockAdTag))
        return Messages::ShowDialog(notLoadedTitleTag, {}, notLoadedTag, {""});
    // Copied, because the confirm button's listener holds the original, and OnVideoWatched
    // replaces that listener when it draws the preview.
    auto onEnd = [this, choice](bool watched) {
        if (watched) OnVideoWatched(choice);
    };
    AdsVostek::ShowRewardVideo({this, onEnd}, unlockAdTag);
}

void UIInterior::OnVideoWatched(const Choice& choice) {
    const auto& [room, step, variant, cost] = choice;
    // A variant that has no lock any more is left alone, so a second report for the same video
    // buys nothing.
    if (!Interiors().ItemVariantUnlock(room.name, step, variant)) return;
    const std::string& item = step.majorAction.item;
    // Stored before the window is looked at: a video that was watched counts even if the window
    // was closed meanwhile.
    Interiors().UnlockVariant(room, item, variant, LockType::video);
    if (!IsOpened()) return;
    OfferVariants(room, step);
    // OfferVariants has just selected a variant by its own rule, so the watched one is put back.
    DrawPreview(room, step, variant);
    if (variantButtons->Count() > 0) DrawVariantButtons(room, step, variant);
    PlayUnlockEffect(room, item, variant);
    // The cost never held anything for a video lock, so it is still right; if it is empty, the
    // item is picked at once.
    BuyItem(choice);
}

void UIInterior::PickItem(const Choice& choice) {
    const auto& [room, step, variant, cost] = choice;
    ResetPosition();
    variantButtons->Clear();
    // From here it counts to the new state.
    progressSlider->GetObject().SetActive(true);
    progressSlider->Set(Interiors().GetFinishedCount(room), double(room.buildOrder.size()), true);

    if (!changeSound.empty()) AudioController::Play(changeSound);
    const std::string& item = step.majorAction.item;
    // A video lock was dealt with in OnVideoWatched. What is still locked here has a price, which
    // was part of the cost.
    if (Interiors().ItemVariantUnlock(room.name, step, variant))
        Interiors().UnlockVariant(room, item, variant, LockType::price);
    Pick(room, item, variant);
    // The minor items change along with the major one, without a choice; an empty variant clears
    // an item away.
    for (const BuildAction& action : step.minorActions)
        Pick(room, action.item, action.buildMode ? room.GetMinorUpgrade(action.item) : "");
    OfferSteps(room, isRepeat);
}

void UIInterior::Pick(const RoomData& room, const std::string& item, const std::string& variant) {
    Interiors().PickVariant(room, item, variant);
    PlayUnlockEffect(room, item, variant);
}

void UIInterior::PlayUnlockEffect(const RoomData& room, const std::string& item, const std::string& variant) {
    // The names are copied, since Pick may get a temporary string that is gone when the call
    // comes. The room is only referred to.
    CallTimeout([=, this, &room] { roomView->PlayEffect(room, item, variant, unlockEffect); });
}

// Rewards

void UIInterior::PlayFinishEffect() const {
    if (!rewardSound.empty()) AudioController::Play(rewardSound);
    EffectsImplementation::SpawnEffect(roomView->GetObject().Position(), effectName);
}

void UIInterior::CollectReward(const RoomData& room) {
    // The window closes as soon as the reward is given, while the list of rooms waits for the
    // callback.
    if (Interiors().GiveReward(room.name, {this, [this] { ShowList(); }})) Close();
    else OfferSteps(room, false);
}

void UIInterior::ShowRewardHint(const RoomData& room) {
    // The cast picks the look-up by count; a size would fit the one by fraction just as well, and
    // the call would be ambiguous.
    hint->Init(room.GetReward(int(room.buildOrder.size())), &collect->GetObject());
}

void UIInterior::StageClick(SceneObject& mark, float value) {
    // The mark's fraction picks the other look-up, so 0.5 of 8 steps finds the reward at 4.
    if (shownRoom) hint->Init(shownRoom->GetReward(value), &mark);
}

void UIInterior::ShowList() {
    Close();
    GUIManager::OpenWindow<UIRoomList>();
}

// The camera

void UIInterior::RepositionCamera(Vector2 anchor) {
    tweener->SetEnabled(false);
    // Starts from where the picture is now, so a movement broken off halfway goes on without a
    // jump.
    tweener->SetStartToCurrentValue();
    // Already there, as often when the steps are offered again.
    if (tweener->from == anchor) return;
    tweener->to = anchor;
    tweener->SetTweenFactor(0);
    tweener->PlayForward();
}

void UIInterior::ResetPosition() {
    RepositionCamera(defaultAnchor);
    zoom->PlayReverse();
}
