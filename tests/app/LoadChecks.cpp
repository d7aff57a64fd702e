#include "app/LoadChecks.h"

#include "economy/pricing/Payment.h"
#include "engine/system/Preferences.h"
#include "game_steps/friends/FriendReward.h"
#include "services/bank/VirtualGood.h"
#include "services/offerwall/Offerwall.h"
#include "state/items/ItemStorage.h"
#include "state/items/PlayerItems.h"
#include "state/profile/PlayerLoaderLocal.h"
#include "state/profile/PlayerProfile.h"

using testing::ContainerEq;

namespace LoadChecks {

namespace {

void ExpectToHave(const ProfileDictionary& profile) {
    EXPECT_THAT(Holdings::Told(Holdings::Profile()), ContainerEq(Holdings::Told(profile)));
}

// What the last save tells may go on by itself at the next load.
bool goesOn = false;
void OnSaved(Player& player) {
    if (Player::IsCurrent(&player))
        goesOn = Holdings::IsATentOpening() || Holdings::IsLandCleared() || Holdings::IsARewardDue() ||
                 Holdings::IsAQuestDue();
}

// The own farm, as it was left for a friend's.
ProfileDictionary leftAtHome;
void OnFarmChanged(Player& player) {
    if (!Player::IsCurrent(&player) && leftAtHome.empty() && !goesOn) leftAtHome = Player::GetLastLoadedProfile();
}
void OnPresent(const ItemList&, const std::string&, SceneObject*) { ForgetFarmLeft(); }
void OnPurchase(VirtualGood&) { ForgetFarmLeft(); }
void OnEarned(const std::string&, int) { ForgetFarmLeft(); }
void OnStorageUpdate(ItemStorage&, SceneObject*) { ForgetFarmLeft(); }
// What a larger storage still lacks is bought there, too.
void OnItemsUpdate() {
    if (Payment::DidPaid()) ForgetFarmLeft();
}
void OnFarmLoaded(Player& player, bool) {
    if (Player::IsCurrent(&player) && !leftAtHome.empty()) ExpectToHave(std::exchange(leftAtHome, {}));
}

}

void Begin() {
    Player::OnSaved.Add<&OnSaved>();
    Player::OnActiveChanged.Add<&OnFarmChanged>();
    Player::OnLoadFinished.Add<&OnFarmLoaded>();
    FriendReward::OnGiftTaken.Add<&OnPresent>();
    VirtualGood::OnGlobalPurchased.Add<&OnPurchase>();
    Offerwall::OnEarned.Add<&OnEarned>();
    ItemStorage::OnStorageUpdate.Add<&OnStorageUpdate>();
    PlayerItems::OnGlobalItemsUpdate.Add<&OnItemsUpdate>();
}

void ForgetFarmLeft() { leftAtHome.clear(); }

Restart::Restart(bool isKilled, double secondsClosed)
    : isSaved(!isKilled && Player::GetSaveBlockerList().empty()), beginsAtOnce(secondsClosed == 0),
      workGoesOn(!beginsAtOnce || Holdings::IsAJobDue()) {}

void Restart::ReadSaved() {
    savedGoesOn = goesOn;
    ForgetFarmLeft();
    // Who is killed at once has no farm yet.
    if (const std::string text = Preferences::GetText(PlayerLoaderLocal::Slots[0]); !text.empty())
        saved = PlayerProfile::FromStoredText(text);
}

void Restart::Expect() const {
    // A new day counts as a deed, which may end a quest.
    if (saved.empty() || savedGoesOn || Player::Current()->IsDateChanged()) return;
    if (beginsAtOnce) ExpectToHave(saved);
    if (!isSaved) return;
    EXPECT_THAT(Holdings::Goods(), ContainerEq(goods));
    EXPECT_THAT(Holdings::Buildings(), ContainerEq(buildings));
    if (!workGoesOn) EXPECT_THAT(Holdings::Work(), ContainerEq(work));
}

}
