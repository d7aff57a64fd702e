/*
 * Declares a window that opens and closes itself as farms load. It listens to loads from its
 * waking on, but to the list of friends only while it is open.
 */
#pragma once

#include "online/friends/FriendPhoto.h"
#include "ui/windows/WindowBase.h"

namespace Engine {
class RawImage;
class Text;
}
class Player;
class SocialData;

// Greets the player on a friend's farm.
class UILikeInterface : public WindowBase {
    OBJECT(UILikeInterface, WindowBase)
public:
    void Init();

    void OnWake() override;

protected:
    void OnOpen() override;
    void OnClose() override;

private:
    void OnPlayerLoaded(Player& player, bool isFirstLoad);

    Ref<Text> name, level;
    Ref<RawImage> image;
    Ref<SceneObject> noImage;

    Ref<SocialData> currentFriend;
    FriendPhoto photo;
};
