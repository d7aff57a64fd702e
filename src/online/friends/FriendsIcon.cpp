/*
 * Fills one row of the friends list and leads a tap on it to a visit. OnShow takes the friend from
 * the row's data and Init sets photo, name and look. Press visits him at once if his profile is
 * available; otherwise it waits for the server, and CheckResponse goes on to the visit.
 * RefreshStatus starts LookAgain while the row is loading, and isAsked tells it whether a tap is
 * still unanswered.
 */
#include "online/friends/FriendsIcon.h"

#include "engine/draw/Material.h"
#include "engine/object/Fields.h"
#include "engine/system/Strings.h"
#include "engine/ui/Button.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/Text.h"
#include "game_steps/friends/FriendReward.h"
#include "online/profiles/Players.h"
#include "online/social/SocialManager.h"
#include "presentation/switching/Materials.h"
#include "presentation/switching/ModeSwitcher.h"
#include "ui_widgets/messages/SoaringText.h"

FIELDS(FriendsIcon, name, image, noImage, inviteButton, modeSwitcher, defaultMaterial)

void FriendsIcon::OnWake() {
    GUIItem::OnWake();
    // Taken before RefreshStatus can turn the image grey, since the row returns to it later. One
    // that is set already stays.
    if (!defaultMaterial) defaultMaterial = &image->GetMaterial();
    inviteButton->OnClick.AddOnce<&FriendsIcon::Press>(this);
}

void FriendsIcon::OnShow() {
    if (auto* person = data.As<SocialData>()) Init(*person);
}

void FriendsIcon::Init(SocialData& person) {
    Init();
    myFriend = &person;
    // The row may have shown another friend; a tap on him must not bring up the message about no
    // answer for this one.
    isAsked = false;
    photo.Show(person, *image, *noImage);
    SetName(person);
    RefreshStatus();
}

void FriendsIcon::SetName(const SocialData& person) {
    constexpr int mostCharacters = 12;
    const std::string& whole = person.name;
    int characters = 0;
    // NextCharacter moves position on, so this counts characters and not bytes.
    for (size_t position = 0; position < whole.size(); ++characters) NextCharacter(whole, position);
    // "Grandmother Rose" has 16 characters and becomes "Grandmother"; a name of 12 stays whole.
    // Without a space find gives npos, and even a long name stays whole.
    name->SetText(characters > mostCharacters ? whole.substr(0, whole.find(' ')) : whole);
}

// His farm

SocialData::SaveStatus FriendsIcon::Status() const {
    using enum SocialData::SaveStatus;
    if (!myFriend) return Unavailable;
    const Player* shown = Players::ActiveOrLoading();
    // While his farm itself is loading the row waits, whatever his record says.
    if (shown && shown->UserId() == myFriend->id() && !shown->Loaded()) return WaitingForResponse;
    // He waits until the one before him has been answered.
    if (myFriend->lastLoadTime == SocialData::Marked) return WaitingForResponse;
    return myFriend->Status();
}

void FriendsIcon::RefreshStatus() {
    // Whose farm hasn't been asked for can be visited all the same.
    const bool isGrey = IsLoading() || (myFriend && myFriend->hasNoFarm);
    image->SetMaterial(isGrey ? Materials::Get(MaterialType::Grayscale) : defaultMaterial.Get());
    const FriendReward* rewards = FriendReward::Current();
    const bool giftWaits = rewards && myFriend && rewards->CanCollectReward(myFriend->id());
    modeSwitcher->SetMode(IsLoading() ? Looks::Loading : giftWaits ? Looks::GiftWaits : Looks::GiftTaken);
    // The handle keeps a second routine from starting, however often the status is refreshed
    // meanwhile.
    if (IsLoading() && !lookingAgain) StartRoutine(lookingAgain, LookAgain());
}

// A request that fails raises no event.
Routine FriendsIcon::LookAgain() {
    do co_await Seconds(1);
    while (IsLoading());
    // Emptied by hand, or RefreshStatus would take the routine for running and start none at the
    // next load.
    lookingAgain = {};
    RefreshStatus();
    // The flag is down if the answer has come or the row has changed friends; then there is
    // nothing to tell. The exchange lowers it, so one tap brings one message.
    if (!std::exchange(isAsked, false) || !myFriend) co_return;
    myFriend->OnServerResponse.Remove<&FriendsIcon::CheckResponse>(this);
    SoaringText::ShowTag("friend_no_answer");
}

void FriendsIcon::Press() {
    if (!myFriend) return;
    SocialData& person = *myFriend;
    if (person.Status() == SocialData::SaveStatus::Available) {
        Players::LoadFriend(person);
    } else {
        // The flag and the listener stand before the request goes out, so even an immediate answer
        // is heard.
        isAsked = true;
        person.OnServerResponse.AddOnce<&FriendsIcon::CheckResponse>(this);
        // In another status no new request is sent; the tap just waits for the answer to come.
        if (person.Status() == SocialData::SaveStatus::Unavailable) SocialManager::DownLoadProfile(person);
        else SoaringText::ShowTag("friendLoading");
    }
    RefreshStatus();
}

// It may come when the row shows another friend by now.
void FriendsIcon::CheckResponse(SocialData& person, SocialData::SaveStatus) {
    person.OnServerResponse.Remove<&FriendsIcon::CheckResponse>(this);
    if (myFriend == &person) isAsked = false;
    RefreshStatus();
    Players::LoadFriend(person);
}
