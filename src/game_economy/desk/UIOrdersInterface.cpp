/*
 * Runs the window in which a building's orders lie as cards, one for each slot of its Requests.
 * Opening it, or a change of the building that it hears of, starts Load, which fills empty slots,
 * lays out the cards, chooses one and deals them. Choosing shows the detail panel for a due order
 * and the timer panel for a later one. Cards and panels reach the window and its building through
 * statics. OnClose lets go of the building, while the contents stay until the closing animation
 * ends.
 */
#include "game_economy/desk/UIOrdersInterface.h"

#include "core/time/Clocks.h"
#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "game_economy/desk/UIOrderDetailPanel.h"
#include "game_economy/desk/UIOrderItem.h"
#include "game_economy/desk/UIQuestProgressBar.h"
#include "side_features/delivery/EntityMultiDelivery.h"
#include "side_features/delivery/MultiDeliveryController.h"
#include "state/items/PlayerItems.h"
#include "ui/lists/GUIList.h"

FIELDS(UIOrdersInterface, closeButton, orderList, selectedScale, detailPanel, timerPanel)

using Controller = MultiDeliveryController;

void UIOrdersInterface::OnWake() {
    instance = this;
    closeButton->OnClick.AddOnce<&UIOrdersInterface::CloseAll>(this);
}

bool UIOrdersInterface::TryOpen() { return questManager && questManager->IsWaitAnyRequests(); }

bool UIOrdersInterface::Open(EntityBase* entity) {
    // Closing has to come first: OnClose clears questManager and would wipe out the new building
    // if it ran later.
    if (IsOpened()) Close();
    questManager = dynamic_cast<EntityMultiDelivery*>(entity);
    return questManager && Open();
}

void UIOrdersInterface::OnOpen() {
    heard.To<&Self::CloseAll>(questManager->OnThisEntityDestroy);
    heard.To<&Self::OnBuildingChanged>(Controller::OnGenerate);
    heard.To<&Self::OnBuildingChanged>(Controller::OnRefreshRequest);
    heard.To<&Self::OnRequestComplete>(Controller::OnRequestComplete);
    heard.To<&Self::OnItemsChanged>(PlayerItems::Current()->ItemsUpdatedEvent);
    selected = -1;
    // No order is asked for, so -1 leaves the choice to CurrentOrder.
    StartLoad(-1);
}

void UIOrdersInterface::OnClose() {
    heard.Stop();
    loading.Stop();
    isLoading = false;
    questManager = nullptr;
}

// Not before, or the window would be seen empty while it leaves.
void UIOrdersInterface::OnAnimatorFinish() {
    timerPanel->SetActive(false);
    detailPanel->SetActive(false);
    orderList->Clear();
}

// The slots

int UIOrdersInterface::Slots() const { return questManager ? int(questManager->Requests.size()) : 0; }

SharedOrder UIOrdersInterface::OrderAt(int slot) const {
    return slot >= 0 && slot < Slots() ? questManager->Requests[size_t(slot)] : nullptr;
}

// Compares pointers, not contents; null matches no slot, not even an empty one.
int UIOrdersInterface::SlotOf(const SharedOrder& quest) const {
    for (int slot = 0; quest && slot < Slots(); ++slot)
        if (OrderAt(slot) == quest) return slot;
    return -1;
}

UIOrderItem* UIOrdersInterface::CardAt(int slot) const { return static_cast<UIOrderItem*>((*orderList)[slot]); }

// Loading

void UIOrdersInterface::Refresh(const SharedOrder& quest) {
    if (!IsOpened()) return;
    // Cleared before the load, or Set would mark the card in the old slot as chosen, although
    // another order may lie there now.
    selected = -1;
    StartLoad(SlotOf(quest));
}

void UIOrdersInterface::OnBuildingChanged(EntityMultiDelivery& building) {
    // FillSlots itself causes such events; without isFilling the window would start Load again
    // from within Load.
    if (&building == questManager && !isFilling) Refresh(OrderAt(selected));
}

void UIOrdersInterface::OnRequestComplete(EntityMultiDelivery& building, const SharedOrder&) {
    if (&building == questManager) Close();
}

void UIOrdersInterface::StartLoad(int currentIndex) { StartRoutine(loading, Load(currentIndex)); }

Routine UIOrdersInterface::Load(int currentIndex) {
    constexpr float dealSeconds = 0.5f;
    isLoading = true;
    orderList->Clear();
    FillSlots();
    const int count = Slots();
    // All cards are laid out and held before the first is dealt. Dealing takes half a second in
    // all, so five cards start 0.1 s apart. With no slots the second loop is skipped and nothing
    // is divided by zero.
    for (int slot = 0; slot < count; ++slot) {
        auto* card = orderList->GetItem<UIOrderItem>(slot);
        card->Set(OrderAt(slot), slot);
        card->Hold();
    }
    SelectOrder(currentIndex);
    SetRotation();
    for (int slot = 0; slot < count; ++slot) {
        CardAt(slot)->Deal();
        co_await Seconds(dealSeconds / float(count));
    }
    LoadAll();
}

// The building tells of each new order before that has its wait, so everybody else is told once more.
void UIOrdersInterface::FillSlots() {
    if (!questManager) return;
    isFilling = true;
    Finally end([&] { isFilling = false; });
    bool isChanged = false;
    for (int slot = 0; slot < Slots(); ++slot) {
        if (OrderAt(slot)) continue;
        Controller::GenerateRequests(*questManager, slot);
        // Only orders made here get this wait; those that the building already had keep their
        // time.
        if (SharedOrder fresh = OrderAt(slot)) fresh->time = Clocks::Time() + questManager->Timeout();
        isChanged = true;
    }
    // isFilling is still set here, so this window doesn't answer its own call.
    if (isChanged) Controller::NeedRefresh(*questManager);
}

void UIOrdersInterface::LoadAll() {
    isLoading = false;
    OnAllItemsLoad();
}

// The chosen card

int UIOrdersInterface::CurrentOrder() const {
    // With slot 0 timed, slot 1 at time 0 but not ready, and slot 2 at time 0 and ready, the
    // answer is 2. If slot 2 weren't ready either, it would be 1. With no order at time 0 it is 0.
    int first = -1;
    for (int slot = 0; slot < Slots(); ++slot) {
        const SharedOrder order = OrderAt(slot);
        if (!order || order->time > 0) continue;
        if (order->Ready()) return slot;
        if (first < 0) first = slot;
    }
    return std::max(first, 0);
}

void UIOrdersInterface::SelectOrder(int index) {
    // With no slots CurrentOrder gives 0, which the next line turns away.
    if (index < 0) index = CurrentOrder();
    if (index >= Slots()) return;
    if (UIOrderItem* card = CardAt(selected)) card->OnDeselected();
    selected = index;
    SetScale();
    if (UIOrderItem* card = CardAt(index)) card->OnSelected();
    const SharedOrder order = OrderAt(index);
    if (!order) return;
    if (order->time > Clocks::Time()) ShowTimer(order, index);
    else ShowDetail(order);
}

void UIOrdersInterface::OnItemsChanged() { StartRoutine(refreshing, RefreshReady()); }

// A sent order has closed the window by then, which leaves as it was.
Routine UIOrdersInterface::RefreshReady() {
    co_await EndOfFrame();
    if (!questManager) co_return;
    for (int slot = 0; slot < Slots(); ++slot)
        if (UIOrderItem* card = CardAt(slot)) card->RefreshReady();
    if (detailPanel->GetObject().IsActive()) detailPanel->RefreshReady();
}

void UIOrdersInterface::SetScale() {
    for (int slot = 0; slot < Slots(); ++slot)
        if (UIOrderItem* card = CardAt(slot))
            card->GetObject().SetLocalScale(slot == selected ? selectedScale : card->DefaultScale());
}

void UIOrdersInterface::SetRotation() {
    for (int slot = 0; slot < Slots(); ++slot)
        if (UIOrderItem* card = CardAt(slot)) card->GetObject().SetLocalRotation(card->DefaultRotation());
}

void UIOrdersInterface::ShowDetail(const SharedOrder& quest) {
    timerPanel->SetActive(false);
    detailPanel->SetActive(true);
    detailPanel->Init(quest);
}

void UIOrdersInterface::ShowTimer(const SharedOrder& quest, int index) {
    timerPanel->SetActive(true);
    detailPanel->SetActive(false);
    timerPanel->Init(quest, index);
}
