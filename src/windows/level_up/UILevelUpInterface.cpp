/*
 * Turns level-ups into a window that lists what each level brought. One player event notes the
 * earliest level not shown yet in firstUnseen; another puts a range into waitingLevels and books a
 * turn. A turn moves at most one range into fromLevel and toLevel, and OnOpen fills the contents
 * from these two. MarkAsSeen then moves firstUnseen on, and OnClose resets the range. Since
 * firstUnseen is saved under "lvup", a load can rebuild the queue from it.
 */
#include "windows/level_up/UILevelUpInterface.h"

#include "camera/GameCamera.h"
#include "economy/experience/PlayerExperience.h"
#include "economy/shop/NewsReport.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "online/profiles/Players.h"
#include "online/social/SocialManager.h"
#include "state/conditions/ExQueueConditions.h"
#include "state/entities/EntityBase.h"
#include "state/entities/EntityData.h"
#include "state/items/ItemData.h"
#include "state/player/PlayerData.h"
#include "town/units/MobPrefabPool.h"
#include "ui/bars/UIExpSlider.h"
#include "ui/lists/GUIList.h"
#include "ui/windows/GUIManager.h"
#include "ui_widgets/buttons/CheckBoxButton.h"
#include "ui_widgets/tiles/BadgeItemPrefab.h"

FIELDS(CharacterDialogue, Character, Dialogue)
FIELDS(LeveledCharacterDialogue, Level)
FIELDS(UILevelUpInterface, takeButton, fbButton, sharePanel, checkBoxFB, newItemPanel, rewardItems, newsSection,
       levelText, levelMessageText, dialogueText, characterParent, dialogueDefault, dialoguesBylevel, celebration)

static constexpr QueueConditions playerIsFree = QueueConditions::NoDragging | QueueConditions::Windows;

void UILevelUpInterface::OnWake() {
    takeButton->OnClick.AddOnce<&WindowBase::CloseAll>(this);
    fbButton->OnClick.AddOnce<&UILevelUpInterface::LogIn>(this);
    Player::OnLevelUp.AddOnce<&UILevelUpInterface::OnLevelUp>(this);
    Player::OnLevelUpAnimation.AddOnce<&UILevelUpInterface::OnLevelUpAnimation>(this);
    PlayerData::SerializationSubscribe(
        "lvup", this, [this](Player&) { return SaveUnseen(); },
        [this](Player& player, const JsonValue& saved) { LoadUnseen(player, saved); }, {.SavedWhileVisiting = true});
}

// It must stay touchable, whatever a guided step has blocked.
void UILevelUpInterface::OnEnable() { GameCamera::Allow(this, GameCamera::Restrictions::None, GetObject()); }

void UILevelUpInterface::OnDisable() { GameCamera::Disallow(this); }

// Opening and closing

void UILevelUpInterface::Show(int fromLevel, int toLevel) {
    auto* window = GUIManager::GetWindow<UILevelUpInterface>();
    if (!window) return;
    // The range is set before Open, because OnOpen reads it. A window that is already open is
    // filled anew, without passing through OnClose. If it can't open, the range is reset, but
    // firstUnseen stays as it was, for the next load.
    window->fromLevel = fromLevel;
    window->toLevel = toLevel;
    if (window->IsOpened()) window->OnOpen();
    else if (!window->Open()) window->fromLevel = window->toLevel = NoLevel;
}

void UILevelUpInterface::OpenLevelUpWindow(int level) {
    waitingLevels.emplace_back(level, level);
    AwaitTurn();
}

void UILevelUpInterface::AwaitTurn() {
    ExQueueConditions::CallInTurn(nullptr, {this, [this] { TakeTurn(); }}, playerIsFree);
}

// A range leaves the queue only after all checks have passed, so a postponed turn finds it again.
void UILevelUpInterface::TakeTurn() {
    if (waitingLevels.empty()) return;                            // a load has swept them away
    if (Players::ActiveOrLoading() != Player::Current()) return;  // the load at home begins anew
    if (Players::IsLoading()) return AwaitTurn();                 // the veil still lies over all
    const auto [from, to] = waitingLevels.front();
    waitingLevels.pop_front();
    Show(from, to);
}

// What a load would lose: the experience bar begins anew at the player's level, and tells of none below it.

void UILevelUpInterface::OnLevelUp(Player& player) {
    if (Player::IsCurrent(&player) && firstUnseen == NoLevel) firstUnseen = player.Level();
}

// Only the upper end counts. With firstUnseen 5 and the player at 7, showing up to 5 moves it to
// 6, and showing up to 7 clears it. Showing up to 4 changes nothing.
void UILevelUpInterface::MarkAsSeen() {
    if (firstUnseen != NoLevel && firstUnseen <= toLevel)
        firstUnseen = toLevel < Player::Current()->Level() ? toLevel + 1 : NoLevel;
}

JsonValue UILevelUpInterface::SaveUnseen() const {
    return firstUnseen == NoLevel ? JsonValue() : JsonValue(firstUnseen);
}

void UILevelUpInterface::LoadUnseen(Player& player, const JsonValue& saved) {
    if (!Player::IsCurrent(&player)) return;
    waitingLevels.clear();
    constexpr int mostAtOnce = 10;  // a damaged profile may have missed hundreds
    const int first = saved.Within(NoLevel, NoLevel, INT_MAX), last = player.Level();
    // Keeps the last ten levels at most: a saved 3 at level 40 gives max(3, 31), so 31 to 40 are
    // shown, while a saved 3 at level 5 gives 3 to 5. A saved level above the player's is dropped.
    firstUnseen = first > 1 && first <= last ? std::max(first, last - mostAtOnce + 1) : NoLevel;
    if (firstUnseen == NoLevel) return;
    waitingLevels.emplace_back(firstUnseen, last);
    player.WhenLoaded(this, [this] { AwaitTurn(); });
}

void UILevelUpInterface::OnOpen() {
    // toLevel is settled first, as fromLevel falls back on it and MarkAsSeen compares it.
    if (toLevel < 1) toLevel = Player::Current()->Level();
    if (fromLevel < 1) fromLevel = toLevel;
    MarkAsSeen();

    ShowSocialControls();
    ShowRewards();
    newItemPanel->Clear();
    // The tiles of all levels add up in one panel, so whether the section is empty is known only
    // after the loop.
    for (int level = fromLevel; level <= toLevel; ++level) ShowNews(NewsReport::CreateReport(level));
    newsSection->SetActive(newItemPanel->Count() > 0);
    ShowDialogue();
    levelText->SetText(ToText(toLevel));
    levelMessageText->SetText(Language::Get("new_level", toLevel));

    // The next level may come while the window is still seen leaving.
    celebration->SetActive(false);
    celebration->SetActive(true);
}

void UILevelUpInterface::OnClose() {
    if (checkBoxFB->Active()) SocialManager::FacebookPostLevelUp(toLevel);
    newItemPanel->Clear();
    fromLevel = toLevel = NoLevel;
    PlayerExperience::ApplyRewardEffects(nullptr);
    UIExpSlider::Refresh();
}

// Its contents

void UILevelUpInterface::ShowRewards() {
    // Rewards are looked up by the level that was left: reaching 5 and 6 reads those of 4 and 5.
    ItemList rewards;
    for (int level = fromLevel; level <= toLevel; ++level)
        PlayerItems::AddItemsToListWithoutDuplicates(PlayerExperience::RewardsAtLevel(level - 1), rewards);
    rewardItems->Clear();
    // The index grows only for items that are shown, so a count of zero leaves no gap.
    for (int index = 0; const Item& reward : rewards)
        if (reward.Count() > 0) rewardItems->GetItem<ItemPrefab>(index++)->ShowCount(reward);
}

void UILevelUpInterface::ShowNews(const NewsReport& report) {
    for (const EntityData* kind : report.NewEntities) AddNewsTile(*kind).SetBadge(true);

    for (const EntityBase* entity : report.Unlocked) {
        const EntityData& kind = entity->GetEntityData();
        if (!kind.icon || entity->DynamicType().IsA("EntityGarbage")) continue;
        BadgeItemPrefab& tile = AddNewsTile(kind);
        tile.SetBadge(true);
        if (kind.IconGUI) tile.SetImage(kind.IconGUI);
    }

    for (const ItemData* product : report.NewReceipes)
        if (!product->Settings().IsCurrency) AddNewsTile(*product).SetBadge(true);

    // A limit that is lifted altogether has no count to show.
    for (const auto& [kind, count] : report.IncreasedCapacity)
        AddNewsTile(*kind, count > 0 ? Format("+{0}", count) : "");
}

// The index is the current count, one past the last tile, so each call adds a tile behind the
// others.
BadgeItemPrefab& UILevelUpInterface::AddNewsTile(const DatabaseEntry& entry, std::string_view text) {
    auto& tile = *newItemPanel->GetItem<BadgeItemPrefab>(newItemPanel->Count());
    tile.ShowPlain(&entry, text);
    return tile;
}

void UILevelUpInterface::ShowDialogue() {
    // Only the last level of a range chooses the line: for 5 to 7 an entry for 7 is sought, and
    // without one the default speaks.
    auto own = std::ranges::find(dialoguesBylevel, toLevel, &LeveledCharacterDialogue::Level);
    const CharacterDialogue& line = own != dialoguesBylevel.end() ? *own : dialogueDefault;
    dialogueText->SetText(line.Dialogue.Text());
    // Emptied first, so that a line without a character doesn't keep the one from before.
    characterParent->Deinit();
    if (line.Character) characterParent->Init(line.Character->Prefab());
}

// The login button and the sharing controls exclude each other. LogIn has this called again to
// swap them.
void UILevelUpInterface::ShowSocialControls() {
    bool isOffered = SocialManager::Facebook() && Player::FBAvailible(), isLoggedIn = SocialManager::facebookLoggedIn();
    fbButton->GetObject().SetActive(isOffered && !isLoggedIn);
    sharePanel->SetActive(isOffered && isLoggedIn);
    checkBoxFB->SetActive(isOffered && isLoggedIn);
}

void UILevelUpInterface::LogIn() {
    SocialManager::FacebookLogin({this, [this] { ShowSocialControls(); }});
}
