#pragma once

#include "core/language/StringLocale.h"
#include "ui/windows/WindowBase.h"

namespace Engine {
class Button;
class Text;
}
class InteriorView;
struct RoomData;

// A carousel of the rooms, each with its picture. The button opens the room, or gives the reward that is due there.
class UIRoomList : public WindowBase {
    OBJECT(UIRoomList, WindowBase)
public:
    // To the next and the previous one, also beyond the ends.
    void NextRoom();
    void PrevRoom();
    void Refresh();

    void OpenFromButton() override;
    void ShowAchievements();

protected:
    bool TryOpen() override;
    void OnOpen() override;
    void OnClose() override;

private:
    std::string RoomToShowFirst() const;
    void ShowPoints() const;
    void ShowRoom();

    Ref<Button> showButton, leftArrow, rightArrow;
    Ref<SceneObject> check;  // the room is finished
    Ref<Text> doneCount, nameRoom, buttonText, points;
    Ref<Text> roomPosition;  // nothing reads it
    Ref<InteriorView> preview;
    StringLocale availiableTag = "show", unavailiableTag = "coming_soon";
    std::string otherPointColor = "#d9bf9c";  // of the rooms that aren't shown

    std::string currentRoom;
    int currentProgress = 0;  // its finished steps at the last refresh
};
