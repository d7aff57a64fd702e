/*
 * Shows one room at a time with its picture and progress, and leads into it. OnOpen picks the
 * first room and connects the buttons; the arrows change currentRoom and call Refresh, which draws
 * the room and stores its count of finished steps. ShowRoom relies on that pair to tell whether a
 * reward is due or UIInterior should open. OnClose forgets the room and the listeners, so each
 * opening begins anew.
 */
#include "side_features/interiors/UIRoomList.h"

#include "core/Messages.h"
#include "core/collections/ExList.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "game_steps/achievements/UIAchievementInterface.h"
#include "side_features/interiors/InteriorController.h"
#include "side_features/interiors/InteriorView.h"
#include "side_features/interiors/UIInterior.h"
#include "ui/windows/GUIManager.h"

FIELDS(UIRoomList, showButton, leftArrow, rightArrow, check, doneCount, nameRoom, roomPosition, buttonText, points,
       preview, availiableTag, unavailiableTag, otherPointColor)
METHODS(UIRoomList, ShowAchievements)

// What is done in the rooms during a visit would not be kept.
bool UIRoomList::TryOpen() { return Player::IsAtHome() && Base::TryOpen(); }

void UIRoomList::OpenFromButton() {
    constexpr float seconds = 2;
    if (!Player::IsAtHome()) Messages::ShowKey("rooms_at_home", seconds);
    else Open();
}

void UIRoomList::OnOpen() {
    const InteriorController& interiors = *InteriorController::Current();
    currentRoom = RoomToShowFirst();
    Refresh();

    const bool isAvailable = interiors.Availiable();
    if (buttonText) buttonText->SetText((isAvailable ? availiableTag : unavailiableTag).Text());
    showButton->SetInteractable(isAvailable);
    // Connected only when the rooms are available; otherwise the button just carries its label.
    if (isAvailable) showButton->OnClick.AddOnce<&UIRoomList::ShowRoom>(this);

    // A single room has nowhere to go, so the arrows are hidden and get no listeners.
    const bool hasOthers = interiors.Rooms().size() > 1;
    for (Button* arrow : {leftArrow.Get(), rightArrow.Get()}) arrow->GetObject().SetActive(hasOthers);
    if (!hasOthers) return;
    leftArrow->OnClick.AddOnce<&UIRoomList::PrevRoom>(this);
    rightArrow->OnClick.AddOnce<&UIRoomList::NextRoom>(this);
}

void UIRoomList::OnClose() {
    currentRoom.clear();
    // OnOpen adds these again at the next opening.
    for (Button* button : {showButton.Get(), leftArrow.Get(), rightArrow.Get()}) button->RemoveAllListeners();
}

// Where something can be done.
std::string UIRoomList::RoomToShowFirst() const {
    InteriorController& interiors = *InteriorController::Current();
    // The first that is found wins: a step that can be done now, then a waiting present, then an
    // unfinished room. When all three are lacking, it is the first room of the list.
    const RoomData* room = interiors.GetRoomWithCompletableAction();
    if (!room) room = interiors.GetRoomWithPresent();
    if (!room) room = interiors.GetUncompletedRoom();
    return room ? room->name : ExList::First(interiors.Rooms());
}

void UIRoomList::ShowPoints() const {
    if (!points) return;
    std::string text;
    // One dot for each room, in the list's order; the shown room's dot keeps the text's own
    // colour.
    for (const std::string& room : InteriorController::Current()->Rooms()) {
        if (!text.empty()) text += ' ';
        text += room == currentRoom ? "." : "<color=" + otherPointColor + ">.</color>";
    }
    points->SetText(text);
}

void UIRoomList::Refresh() {
    const RoomData* room = InteriorData::GetRoom(currentRoom);
    // An unknown name leaves everything as it was drawn before.
    if (!room) return;
    const InteriorController& interiors = *InteriorController::Current();
    ShowPoints();
    nameRoom->SetText(Language::Get(currentRoom));
    preview->LoadRoom(*room);

    // Kept for ShowRoom, which asks about the reward at this very count.
    currentProgress = interiors.GetFinishedCount(*room);
    const bool isFinished = interiors.IsFinished(*room);
    check->SetActive(isFinished);
    // An unfinished room shows its count, such as "3/8", a finished one whether its last reward is
    // still to be taken.
    if (!isFinished) doneCount->SetText(Format("{0}/{1}", currentProgress, room->buildOrder.size()));
    else
        doneCount->SetText(
            Language::Get(interiors.RewardCollected(currentRoom, currentProgress) ? "done" : "take_reward"));
}

void UIRoomList::NextRoom() {
    currentRoom = ExList::GetNext(InteriorController::Current()->Rooms(), currentRoom);
    Refresh();
}

void UIRoomList::PrevRoom() {
    currentRoom = ExList::GetPrev(InteriorController::Current()->Rooms(), currentRoom);
    Refresh();
}

void UIRoomList::ShowAchievements() {
    if (auto* window = GUIManager::GetWindow<UIAchievementInterface>()) window->ForceOpen();
}

void UIRoomList::ShowRoom() {
    InteriorController& interiors = *InteriorController::Current();
    // A reward that is due comes before the room itself. The list closes while it is given and
    // opens again from the callback; if none was given, the room is just drawn anew.
    if (!interiors.RewardCollected(currentRoom, currentProgress)) {
        if (interiors.GiveReward(currentRoom, {this, [this] { WindowBase::Open(); }})) Close();
        else Refresh();
    } else if (auto* window = GUIManager::GetWindow<UIInterior>()) {
        window->Open(std::string(currentRoom));  // closing forgets it
    }
}
