#pragma once

#include "engine/scene/Component.h"
#include "online/friends/FriendPhoto.h"

namespace Engine {
class RawImage;
class Text;
}
class ModeSwitcher;
class Player;
class SocialData;

// Tells whose farm is shown during a visit. It lies on an object that is always there.
class FriendInfoController : public Component {
    OBJECT(FriendInfoController, Component)
public:
    enum class Looks : uint8_t { Home, Visit };

    void Init(Player& player, bool isFirstLoad);
    void Reload(Player& player);

    void OnEnable() override;
    void OnDisable() override;

private:
    Ref<Text> playerName, playerLevel, playerLikes;
    Ref<RawImage> playerPhoto;
    Ref<SceneObject> noPhoto;
    Ref<ModeSwitcher> modeSwitcher;

    Ref<SocialData> currentFriend;
    FriendPhoto photo;
};
