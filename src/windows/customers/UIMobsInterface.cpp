/*
 * Runs the window of a customer's order, where the player fills it, refuses it or turns to the
 * next customer. Open lets OnOpen gather the customers and then Init shows one, keeping him and
 * his order in _entityCustomer and shownOrder. OnFrame compares these with the customer's present
 * state and refreshes or closes the window. A sale goes from TrySell through Payment to Complete,
 * which tests the order once more. OnClose sends the stopped customers on their way and gives the
 * camera its zoom back.
 */
#include "windows/customers/UIMobsInterface.h"

#include "camera/GameCamera.h"
#include "core/collections/ExList.h"
#include "core/language/ExLocalization.h"
#include "economy/pricing/Payment.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "entities/characters/EntityNPC.h"
#include "state/entities/EntityData.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/PlayerItems.h"
#include "ui/lists/GUIList.h"
#include "ui/pointers/FloatingGUI.h"
#include "ui/windows/GUIManager.h"
#include "ui_widgets/messages/SoaringText.h"
#include "ui_widgets/tiles/DragItemPrefab.h"
#include "world/links/EntityGUIManager.h"
#include "world/objects/ComponentMapObjectData.h"
#include "world/objects/MapObject.h"
#include "world/objects/SelectionHighlight.h"

FIELDS(UIMobsInterface, taskItems, rewardItems, waitButton, noButton, nextMobButton, needs, MobNameText, prompt,
       readyPrompt, buyPrompt, lackingPrompt)
METHODS(UIMobsInterface, TrySell, CancelQuest, NextMob, OnRecieptEnter)

static bool WantsSomething(const EntityNPC* customer) {
    // An order without tasks counts as none, so its customer only greets.
    return customer && customer->Quest() && !customer->Quest()->Tasks.empty();
}

// Opening and closing

bool UIMobsInterface::Open(EntityBase* entity) {
    auto* customer = dynamic_cast<EntityNPC*>(entity);
    if (!customer) return false;
    if (!WantsSomething(customer)) {
        customer->PlayHello();
        SoaringText::ShowTag("customer_greeting");
        return false;
    }
    if (!Open()) return false;
    Init(customer);
    // The zoom is noted before LookAt changes it, and only here, so paging through customers
    // doesn't overwrite it.
    if (GameCamera* camera = GameCamera::Instance()) sourceZoom = camera->ZoomTarget();
    LookAt(*customer);
    return true;
}

void UIMobsInterface::OnOpen() {
    didSell = false;
    heard.To<&Self::RecipeDragStart>(DragItemPrefab::OnDragStart);
    heard.To<&Self::RecipeeDragEnd>(DragItemPrefab::OnDragEnd);
    heard.To<&Self::CloseAll>(waitButton->OnClick);
    heard.To<&Self::CancelQuest>(noButton->OnClick);
    heard.To<&Self::NextMob>(nextMobButton->OnClick);

    // The order of one with a window of his own, such as a tourist's, isn't filled or refused here.
    activeMobs.clear();
    // The list is made once for each opening; FindNext tests its entries again when it needs one.
    for (EntityNPC* customer : PlayerEntities::Current()->GetEntities<EntityNPC>())
        if (customer->Quest() && EntityGUIManager::WindowOf(*customer) == this) activeMobs.push_back(customer);
}

void UIMobsInterface::OnClose() {
    // Who was served goes on by himself.
    for (EntityNPC* customer : std::exchange(stoppedMobs, {}))
        if (customer && !(didSell && customer == _entityCustomer) &&
            customer->CurrentEntityState() == EntityState::QUEST)
            customer->StartMoving();
    // This waits until after the loop, which compares with it to leave out the one who was served.
    _entityCustomer = nullptr;
    shownOrder = nullptr;

    heard.Stop();
    FloatingGUI::Hide(this);

    if (sourceZoom > 0 && GameCamera::Instance()) GameCamera::Instance()->Zoom(sourceZoom);
    // A value of -1 means that no zoom is noted, so another closing won't move the camera.
    sourceZoom = -1;
}

// A script may take the order away, or the character leave with it. What has arrived meanwhile may make it ready.
void UIMobsInterface::OnFrame() {
    if (!IsOpened()) return;
    // An order that was replaced closes the window too, since it is no longer the one on show.
    if (!_entityCustomer || !shownOrder || _entityCustomer->Quest() != shownOrder) return GUIManager::CloseAllWindows();
    // The tiles are rebuilt only when readiness changes, in either direction, and not in every
    // frame.
    if (shownOrder->Ready() != shownReady) Init(_entityCustomer);
    nextMobButton->GetObject().SetActive(FindNext());
}

// One customer

void UIMobsInterface::Init(EntityNPC* customer) {
    _entityCustomer = customer;
    shownOrder = customer->Quest();
    // No order counts as ready, which also keeps the next line from reading a null shownOrder.
    shownReady = !shownOrder || shownOrder->Ready();
    const bool active = shownReady || shownOrder->IsBuyable;

    needs->SetActive(true);
    rewardItems->GetObject().SetActive(true);
    noButton->GetObject().SetActive(!shownOrder || shownOrder->IsSkipable);
    MobNameText->SetText(ExLocalization::Localize(customer->Name()));
    ShowPrompt();

    ShowTasks(active);
    ShowRewards();
    customer->StopMoving();
    // Each customer shown is remembered once, so that OnClose can set all of them moving again.
    ExList::AddOnce(stoppedMobs, customer);
}

void UIMobsInterface::ShowPrompt() {
    const bool mayBuy = shownOrder && shownOrder->IsBuyable;
    // Being ready goes before being buyable; only an order that is neither gets the lacking text
    // and the bad colour.
    prompt->SetText((shownReady ? readyPrompt : mayBuy ? buyPrompt : lackingPrompt).Text());
    prompt->SetColor(shownReady || mayBuy ? GUIItem::StandartColor() : GUIItem::BadColor());
}

void UIMobsInterface::ShowTasks(bool active) {
    taskItems->Clear();
    if (!shownOrder) return;
    for (int shown = 0; const QuestTask& task : shownOrder->Tasks)
        taskItems->GetItem<DragItemPrefab>(shown++)->ShowNeed(task, active);
}

void UIMobsInterface::ShowRewards() {
    rewardItems->Clear();
    if (!shownOrder) return;
    // The row number rises only for rewards that are shown: of a normal, a hidden and another
    // normal one, the normal ones get rows 0 and 1.
    for (int shown = 0; const QuestReward& reward : shownOrder->Rewards)
        if (reward && reward->Visibility == QuestRewardVisibility::Normal)
            rewardItems->GetItem<ItemPrefab>(shown++)->ShowCount(reward);
}

void UIMobsInterface::LookAt(EntityNPC& customer) {
    GameCamera* camera = GameCamera::Instance();
    if (!camera) return;
    camera->Show(&customer);
    camera->Zoom(ZoomingCamera::ZoomLevel::Close);
}

// Those who have gone or been served since the window opened are passed over.
EntityNPC* UIMobsInterface::FindNext() const {
    // The search starts behind the shown customer and wraps around. With three customers and the
    // second on show, it tries indices 2, 0 and 1, and skips the last as the one shown. If he
    // isn't in the list, it starts at 0. An empty list never reaches the modulo.
    const auto shown = std::ranges::find(activeMobs, _entityCustomer);
    const size_t count = activeMobs.size(),
                 from = shown == activeMobs.end() ? 0 : size_t(shown - activeMobs.begin()) + 1;
    for (size_t i = 0; i < count; ++i) {
        EntityNPC* next = activeMobs[(from + i) % count];
        if (next != _entityCustomer && WantsSomething(next)) return next;
    }
    return nullptr;
}

void UIMobsInterface::NextMob() {
    EntityNPC* next = FindNext();
    if (!next) return;
    Init(next);
    LookAt(*next);
    SelectionHighlight* marker = SelectionHighlight::Instance();
    // The highlight is left out if there is no marker or the customer has no map object.
    if (MapObject* onMap = next->GetMap()->GetMapObject(); marker && onMap) marker->ShowHighlight(*onMap, true);
}

// The order

bool UIMobsInterface::CanDeliver() const {
    // The order must still be the customer's own, and either ready or one whose lacking items may
    // be bought.
    return _entityCustomer && shownOrder && _entityCustomer->Quest() == shownOrder &&
           (shownOrder->IsBuyable || shownOrder->Ready());
}

void UIMobsInterface::RecipeeDragEnd(int, bool cancelled) {
    // Whichever tile was dragged, its release offers the whole order.
    if (!cancelled) TrySell();
}

void UIMobsInterface::TrySell() {
    if (!CanDeliver()) return;
    // The price is copied from the tasks, so it can be given back even after the order has gone.
    const ItemList price = Item::Clones({shownOrder->Tasks.begin(), shownOrder->Tasks.end()});
    // The customer and order are captured as they are now, because the window may show another by
    // the time the payment ends.
    auto complete = [this, customer = _entityCustomer, order = shownOrder, price] { Complete(customer, order, price); };
    Payment::Pay(price, {this, std::move(complete)}, {}, _entityCustomer->ViewGameObject());
}

// The player may have taken his time over the shortage, and the order gone meanwhile.
void UIMobsInterface::Complete(EntityNPC* customer, const SharedOrder& order, const ItemList& paid) {
    // didSell is set before Close, so that OnClose leaves the served customer to himself.
    didSell = customer && customer->Quest() == order && customer->TryCompleteQuest();
    // If the order couldn't be completed, everything paid goes back to the player, with NoCheck so
    // that storage limits don't stand in the way.
    if (!didSell) PlayerItems::Current()->AddItems(paid, nullptr, ProcessMethod::NoCheck);
    else if (IsOpened()) Close();
}

void UIMobsInterface::CancelQuest() {
    if (_entityCustomer) _entityCustomer->TryRejectQuest();
    // The window closes whether or not the customer accepted the refusal.
    Close();
}
