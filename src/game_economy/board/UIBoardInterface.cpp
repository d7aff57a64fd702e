/*
 * Shows the orders of one board as cards with the details of the chosen one, and passes the
 * player's wishes on to the board. Open checks and stores the board; OnOpen then listens to it, to
 * the items and to the clock, picks a place and fills the window, and OnClose undoes this.
 * Sending, discarding and speeding up are left to the board, whose events bring the window up to
 * date. The methods share board and chosenPlace, and a card's index is the index of its place.
 */
#include "game_economy/board/UIBoardInterface.h"

#include "core/Messages.h"
#include "core/language/Language.h"
#include "core/text/ShortNumbers.h"
#include "core/time/Clocks.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Text.h"
#include "game_economy/board/BoardCard.h"
#include "quests/orders/QuestHelper.h"
#include "state/items/PlayerItems.h"
#include "ui/lists/GUIList.h"
#include "ui/text/LocalizedText.h"
#include "ui_widgets/buttons/PriceButton.h"
#include "ui_widgets/buttons/SendButton.h"
#include "ui_widgets/tiles/ItemPrefab.h"

FIELDS(UIBoardInterface, title, neighbours, neighboursImage, cards, tasks, offer, waiting, destination,
       timeLeft, discardTime, sendButton, discardButton, speedUpButton)

void UIBoardInterface::OnWake() {
    // Connected on waking and not on opening, so a click can come when there is no board; the
    // handlers test for that.
    sendButton->OnClick.Add<&UIBoardInterface::Send>(this);
    discardButton->OnClick.Add<&UIBoardInterface::Discard>(this);
    speedUpButton->GetButton().OnClick.Add<&UIBoardInterface::SpeedUp>(this);
}

bool UIBoardInterface::Open(EntityBase* entity) {
    auto* asked = dynamic_cast<EntityBoard*>(entity);
    if (!asked || !asked->IsRepaired() || !Player::IsCurrent(asked->GetPlayer())) return false;
    // Before the new board is stored, because OnClose sets board to null and stops listening to
    // the former one.
    if (IsOpened()) Close();
    board = asked;
    // A tap on a pile for which there is no room has offered a larger storage. That dialog stays, above this window:
    // filling an order makes room too.
    const bool isStorageOffered = board->GotRewards() && board->IsAvailable();
    SetSettings(isStorageOffered ? WindowSettings::NoCloseallOnOpen : WindowSettings::Normal);
    // TryOpen lets this through because board is set by now.
    return Open();
}

std::vector<Ref<EntityBase>> UIBoardInterface::GetTargets() const {
    return board ? std::vector{Ref<EntityBase>(board)} : std::vector<Ref<EntityBase>>();
}

void UIBoardInterface::OnOpen() {
    title->SetKey(std::string(board->Name()));
    heard.To<&Self::CloseAll>(board->OnThisEntityDestroy);
    heard.To<&Self::Refresh>(board->OnGenerateTasks);
    heard.To<&Self::Refresh>(board->OnQuestRejected);
    heard.To<&Self::OnSent>(board->OnQuestComplete);
    heard.To<&Self::RefreshReady>(PlayerItems::Current()->ItemsUpdatedEvent);
    heard.To<&Self::RefreshTime>(Clocks::OnTick);

    // IsComplete here marks an order that is waiting out its time, so it can't be sent even if the
    // items are there.
    auto canBeSent = [&](const SharedOrder& order) {
        return order && !order->IsComplete() && board->CanCompleteQuest(order);
    };
    // Starts at the first order that can be sent: if that is the third, chosenPlace is 2. If there
    // is none, it is 0.
    const auto first = std::ranges::find_if(board->Tasks, canBeSent);
    chosenPlace = first == board->Tasks.end() ? 0 : int(first - board->Tasks.begin());
    Refresh();
}

// The cards keep what they show while the window leaves.
void UIBoardInterface::OnClose() {
    heard.Stop();
    board = nullptr;
}

// What is shown

int UIBoardInterface::Places() const { return int(std::min(board->Tasks.size(), cards->Entries().size())); }

BoardCard& UIBoardInterface::CardOf(int place) const { return static_cast<BoardCard&>(*(*cards)[place]); }

SharedOrder UIBoardInterface::OrderAt(int place) const {
    return board && place < std::ssize(board->Tasks) ? board->Tasks[size_t(place)] : nullptr;
}

void UIBoardInterface::Refresh() {
    const int count = int(board->Tasks.size());
    for (int place = 0; place < count; ++place) {
        auto* card = cards->GetItem<BoardCard>(place);
        const SharedOrder order = OrderAt(place);
        // An empty place keeps its hidden card, so that the cards after it still match their
        // places.
        card->GetObject().SetActive(bool(order));
        if (!order) continue;
        const EntityBoard::DeliveryTarget* target = board->TargetOf(*order);
        // The booster raises the pile alone, so the card of a board that pays at once gets a
        // factor of 1.
        card->Init(order, board->DoPendRewards ? board->PileFactor() : 1, target ? target->Image : neighboursImage,
                   {this, [this](int tapped) { Choose(tapped); }});
    }
    cards->Clear(count);
    RefreshReady();
    // Choosing the same place again brings the details up to date, since another order may hang
    // there now.
    Choose(chosenPlace);
}

void UIBoardInterface::RefreshReady() {
    for (int place = 0; place < Places(); ++place)
        if (SharedOrder order = OrderAt(place))
            CardOf(place).SetReady(!order->IsComplete() && board->CanCompleteQuest(order));
    RefreshSend();
}

void UIBoardInterface::RefreshSend() {
    const SharedOrder order = OrderAt(chosenPlace);
    ShowSendable(*sendButton, order && !order->IsComplete() && board->CanCompleteQuest(order));
}

// Runs on each tick of the clock. Every waiting card gets its time, but the large display and the
// price belong to the chosen place.
void UIBoardInterface::RefreshTime() {
    for (int place = 0; place < Places(); ++place) {
        const SharedOrder order = OrderAt(place);
        if (!order || !order->IsComplete()) continue;
        const std::string left = Language::SecToTime(double(board->SecondsLeft(*order)));
        CardOf(place).ShowTimeLeft(left);
        if (place != chosenPlace) continue;
        timeLeft->SetText(left);
        speedUpButton->SetPrice(board->SpeedUpPrice(*order));
    }
}

void UIBoardInterface::Choose(int place) {
    // A card can still be tapped while the window leaves, when OnClose has already cleared the
    // board.
    if (!board) return;
    chosenPlace = place;
    for (int i = 0; i < Places(); ++i) CardOf(i).SetChosen(i == place);
    const SharedOrder order = OrderAt(place);
    // An empty place shows neither panel; otherwise exactly one of the two is on.
    offer->SetActive(order && !order->IsComplete());
    waiting->SetActive(order && order->IsComplete());
    if (order && !order->IsComplete()) ShowOffer(*order);
    RefreshSend();
    RefreshTime();
}

void UIBoardInterface::ShowOffer(const QuestInfo& order) {
    const EntityBoard::DeliveryTarget* target = board->TargetOf(order);
    destination->SetText((target ? target->Name : neighbours).Text());
    discardButton->GetObject().SetActive(order.IsSkipable);
    // The wait that discarding would bring, not one that is running.
    discardTime->SetText(Language::SecToTime(double(board->RejectTime())));

    ItemList asked;
    PlayerItems::AddItemsToListWithoutDuplicates(QuestHelper::ToItems(order.Tasks), asked);
    int count = 0;
    // count ends as the number of tiles in use, and Clear then takes it as the start of those left
    // over from a longer order.
    for (const Item& item : asked) tasks->GetItem<ItemPrefab>(count++)->ShowNeed(item);
    tasks->Clear(count);
}

// What the player does

// The wagon takes a while to harness, and its pay comes with it.
void UIBoardInterface::OnSent(EntityBoard& sender, const SharedOrder& order) {
    // Closing sets board to null, so the rest relies on sender.
    Close();
    double coins = 0;
    for (const QuestReward& reward : order->Rewards)
        if (reward.Id() == Item::CoinID()) coins += RoundTo(reward.Count() * sender.PileFactor());
    if (sender.DoPendRewards && coins > 0) Messages::Show(Language::Get("board_sent", ToStringShortened(coins)));
}

void UIBoardInterface::Send() {
    // The window isn't closed here, since the board may first offer to sell what is missing, or
    // refuse. OnSent closes it once the order is really filled.
    if (board) board->TryCompleteQuest(OrderAt(chosenPlace));
}

void UIBoardInterface::Discard() {
    if (!board) return;
    EventSystem::Renew(GetObject());  // for the order that comes next
    // The window stays open, and OnQuestRejected leads to Refresh, which redraws the place.
    board->TryRejectQuest(OrderAt(chosenPlace));
}

void UIBoardInterface::SpeedUp() {
    if (!board) return;
    EventSystem::Renew(GetObject());  // for the order that comes next
    board->SpeedUp(OrderAt(chosenPlace));
}
