/*
 * Declares a row that can be given one friend after another. SetData only stores the row's data;
 * OnShow turns it into myFriend, on whom the name, photo and status then depend.
 */
#pragma once

#include "engine/object/Routine.h"
#include "online/friends/FriendPhoto.h"
#include "online/social/SocialData.h"
#include "ui/lists/GUIItem.h"
#include "ui/scrolling/IPooledScrollPanelItem.h"

namespace Engine {
class Button;
class Material;
class RawImage;
}
class ModeSwitcher;

// A friend in the list. A tap leads to his farm, once the older profile server has answered about it.
class FriendsIcon : public GUIItem, public IPooledScrollPanelItem {
    OBJECT(FriendsIcon, GUIItem)
public:
    enum class Looks : uint8_t { GiftTaken, GiftWaits, Loading };

    // Null until Init has been given a friend.
    SocialData* MyFriend() const { return myFriend; }

    using GUIItem::Init;
    // The using line above keeps GUIItem's Init visible, which this overload would hide; this one
    // calls it first.
    void Init(SocialData& person);
    void SetName(const SocialData& person);
    void RefreshStatus();
    void CheckResponse(SocialData& person, SocialData::SaveStatus status);

    RowData Data() const override { return data; }
    void SetData(RowData value) override { data = std::move(value); }
    void OnShow() override;
    void OnHide() override {}

    void OnWake() override;

private:
    void Press();
    SocialData::SaveStatus Status() const;
    // Covers both waits: for his profile and for his farm.
    bool IsLoading() const { return Status() == SocialData::SaveStatus::WaitingForResponse; }
    Routine LookAgain();

    Ref<Text> name;
    Ref<RawImage> image;
    Ref<SceneObject> noImage;
    Ref<Button> inviteButton;
    Ref<ModeSwitcher> modeSwitcher;
    // What the image wears when it isn't grey; taken from the image at waking if none is set.
    Ref<Material> defaultMaterial;

    Ref<SocialData> myFriend;
    FriendPhoto photo;
    RowData data;
    bool isAsked = false;  // the player waits to visit him
    // Set while LookAgain runs, so that a row has one such routine at a time.
    RoutineHandle lookingAgain;
};
