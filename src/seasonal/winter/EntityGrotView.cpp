/*
 * Shows a creature's wish as a bubble and plays the show in which it eats. Init subscribes to the
 * owner and to the current player's orders, and picks the first animation once that player is
 * loaded. OnPlayResult stores the owner's callback and starts the routine Eat, which takes over
 * camera and interface. Every way out leads through EndShow, which calls the callback once and
 * gives both back.
 */
#include "seasonal/winter/EntityGrotView.h"

#include "camera/GameCamera.h"
#include "camera/bubbles/BubbleIcon.h"
#include "camera/bubbles/BubbleNode.h"
#include "camera/bubbles/Bubbles.h"
#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "presentation/effects/AudioController.h"
#include "quests/lines/QuestManager.h"
#include "quests/orders/Tasks.h"
#include "seasonal/winter/EntityGrot.h"
#include "state/items/ItemData.h"
#include "ui/windows/GUIManager.h"

FIELDS(EntityGrotView, angrySound, eatingSound)

static constexpr std::string_view TaskGroup = "task";

void EntityGrotView::Init(EntityBase* entity, EntityData&) {
    owner = dynamic_cast<EntityGrot*>(entity);
    if (!owner) return;
    animator = GetObject().GetComponentBelow<Animator>(true);
    // AddOnce keeps a repeated Init from subscribing a second time.
    owner->OnPlayResult.AddOnce<&Self::OnPlayResult>(this);
    owner->OnQuestNew.AddOnce<&Self::OnQuestNew>(this);
    Player* player = Player::Current();
    if (!player) return;
    Tasks::Get(player)->OnQuestComplete.AddOnce<&Self::OnQuestComplete>(this);
    if (player->Loaded()) ShowStartLook();
    else Player::OnAfterLoaded.AddOnce<&Self::OnPlayerLoaded>(this);
}

// A routine ends with its object's view: what the show has taken from the player must come back then too.
void EntityGrotView::OnDisable() {
    // A stopped routine doesn't reach the EndShow at its own end, so it is called here.
    show.Stop();
    EndShow();
}

// Its looks

void EntityGrotView::OnPlayerLoaded(Player& player, bool) {
    if (Player::IsCurrent(&player)) ShowStartLook();
}

void EntityGrotView::ShowStartLook() {
    if (!animator || !owner || !Player::IsCurrent(owner->GetPlayer())) return;
    // If its quest neither plays nor is complete, no state is started and the animator stays as it
    // is.
    if (owner->IsAwake()) animator->Play("wait");
    else if (QuestManager::Current()->IsComplete(owner->ActivatedQuest())) animator->Play("on");
}

void EntityGrotView::OnQuestNew(const SharedOrder& order) {
    if (!order || order->Tasks.empty()) return HideWish();
    BubbleNode* anchor = owner->GetBubbleNode();
    if (!anchor) return;
    anchor->GetObject().SetActive(true);
    BubbleGroup* group = anchor->GroupAdd(TaskGroup, 0, /*recreateIfExists*/ false);
    // An icon that is still there is kept, and the next wish changes just its picture.
    if (!bubble) bubble = group->AddPrefab<BubbleIcon>(BubbleType::Drop);
    const ItemData* wanted = order->Tasks.front().Data();
    if (bubble && wanted) bubble->Set(wanted->icon);
}

void EntityGrotView::OnQuestComplete(const SharedOrder& order) {
    // The event tells of any order in the player's book. The owner still holds its own at this
    // point, as PlayComplete clears it last.
    if (owner && order == owner->Quest()) HideWish();
}

// Whoever gives the interface back, as the show does at its end, shows all anchors again: this one must be empty.
void EntityGrotView::HideWish() {
    BubbleNode* anchor = owner->GetBubbleNode();
    if (!anchor) return;
    if (BubbleGroup* group = anchor->GroupFind(TaskGroup)) group->RemoveGroupForced();
    anchor->GetObject().SetActive(false);
}

// The eating show

void EntityGrotView::OnPlayResult(bool likes, const Item&, const Callback<>& complete) {
    // An earlier show is settled before its callback is replaced, or its effects and its hold on
    // the camera would be left over.
    show.Stop();
    EndShow();
    completeShow = complete;
    StartRoutine(show, Eat(likes));
    if (!show) EndShow();  // a hidden view shows nothing
}

Routine EntityGrotView::Eat(bool likes) {
    // The whole show takes 5 + 3 = 8 seconds. The verdict, with its sound and the food spat out,
    // comes after the first 5.
    constexpr float chewSeconds = 5, verdictSeconds = 3;
    if (GameCamera* camera = GameCamera::Instance()) {
        // Remembered before the zoom changes, since EndShow goes back to this value.
        zoomBefore = camera->ZoomTarget();
        camera->Zoom(ZoomingCamera::ZoomLevel::Close);
    }
    GameCamera::Block(this, GameCamera::Restrictions::Everything);
    GUIManager::UIHideAll(owner);
    if (animator) animator->Play(likes ? "yes" : "no");
    AudioController::Play("exp");
    co_await Seconds(chewSeconds);

    // Shows the return at the moment of the verdict. Otherwise the callback would show it 3
    // seconds later, together with the reward.
    if (!likes && owner) owner->ShowReturned();
    AudioController::Play(likes ? eatingSound : angrySound);
    co_await Seconds(verdictSeconds);
    EndShow();
}

void EntityGrotView::EndShow() {
    // No stored callback means that no show is open, so calls from OnDisable or before a new show
    // do nothing.
    if (!completeShow) return;
    // Taken out before it is called, so a nested EndShow finds nothing and can't complete twice.
    const Callback<> complete = *std::exchange(completeShow, std::nullopt);
    // Runs on leaving the function, after complete(), even if that throws. The next wish has its
    // bubble by then, before the interface comes back.
    Finally giveBack([this] {
        GUIManager::UIReset(owner);
        GameCamera::Unblock(this);
        if (GameCamera* camera = GameCamera::Instance()) camera->Zoom(zoomBefore);
    });
    complete();
}
