/*
 * Checks the chosen state of one delivery building when the step begins and, if it doesn't hold
 * yet, listens for an event that marks it. QuestDone and OnDelivery skip the check and wait for a
 * new event. The item handler tests the orders again, whereas the transport and order handlers
 * take the event as proof and check only that it came from the stored building.
 */
#include "game_steps/orders/TutorialConditionBoardCollected.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "game_economy/desk/DeskOrderViewController.h"
#include "side_features/delivery/DeliveryTransportViewController.h"
#include "side_features/delivery/EntityMultiDelivery.h"
#include "side_features/delivery/MultiDeliveryController.h"
#include "state/items/PlayerItems.h"

FIELDS(TutorialConditionBoardCollected, State)
CONSTANTS(TutorialConditionBoardCollected, Name)

std::string TutorialConditionBoardCollected::Autoname() const { return "Board Check States: " + ToText(State); }

void TutorialConditionBoardCollected::Begin() {
    using Controller = MultiDeliveryController;
    board = GetTarget<EntityMultiDelivery>();
    if (!board) return Log::Error("Board not found", this);
    switch (State) {
    case Mode::OrderReady:
        if (IsAnyReady()) Complete();
        else Listen<&Self::OnItems>(PlayerItems::OnGlobalItemsUpdate);
        break;
    case Mode::GotReward:
        if (board->IsTimerFinished()) Complete();
        else Listen<&Self::OnTransport>(Controller::OnTransportInPark);
        break;
    case Mode::RewardCollected:
    case Mode::IsWait:
        if (board->IsWaitAnyRequests()) Complete();
        else Listen<&Self::OnOrder>(Controller::OnRewardGet);
        break;
    // An order filled before the step began doesn't count here, so there is no test first.
    case Mode::QuestDone: Listen<&Self::OnOrder>(Controller::OnRequestComplete); break;
    case Mode::OnDelivery: WaitForReturn(); break;
    case Mode::IsRun:
        // A finished timer counts too, so a delivery that arrived before the step began doesn't
        // hold up the script.
        if (board->IsTimerInProgress() || board->IsTimerFinished()) Complete();
        else Listen<&Self::OnOrder>(Controller::OnRequestComplete);
        break;
    }
}

bool TutorialConditionBoardCollected::IsAnyReady() const {
    // Requests may have empty places, so each one is tested for null before Ready is asked.
    return board &&
           std::ranges::any_of(board->Requests, [](const SharedOrder& order) { return order && order->Ready(); });
}

void TutorialConditionBoardCollected::WaitForReturn() {
    deskViewController = board->GetViewComponentInChildren<DeskOrderViewController>();
    if (!deskViewController) return Log::Error(board->LogName() + " has no desk view", this);
    // This listens to the one vehicle of this desk, so OnReturn needs no check of the building.
    Listen<&Self::OnReturn>(deskViewController->Vehicle()->OnReturn);
}

void TutorialConditionBoardCollected::OnItems() {
    if (IsAnyReady()) Complete();
}

void TutorialConditionBoardCollected::OnTransport(EntityMultiDelivery& building) {
    if (&building == board) Complete();
}

void TutorialConditionBoardCollected::OnOrder(EntityMultiDelivery& building, const SharedOrder&) {
    if (&building == board) Complete();
}
