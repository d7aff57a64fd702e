/*
 * Turns the experience items that the current player holds into levels, following a table of level
 * blocks. Finished loads and gains of experience lead to TryIncreaseLevel, which repeats
 * CompleteLevel as long as the experience pays for another level. Each pass takes the experience,
 * gives the rewards, raises the level and then starts the conditions of the new one. The rewards'
 * effects gather in lastRewardStack until ApplyRewardEffects shows them. currentLevelData ties
 * this together: it is set by InitConditions, and while it is null no level-up starts.
 */
#include "economy/experience/PlayerExperience.h"

#include "engine/object/Assets.h"
#include "engine/object/Fields.h"

FIELDS(PlayerExperience, maxLevel, levels, AutomaticLevelUp, ClearExtraExpOnLevelUp)
FIELDS(PlayerExperience::LevelData, Level, experienceExpression, RewardDynamicList, Conditions)

namespace {

int PlayerLevel() { return Player::Current()->Level(); }
double HeldExperience() { return PlayerItems::Current()->ItemCount(Item::ExperienceID()); }

bool AreConditionsReady() {
    // With no conditions this is true, so a level without any asks for experience alone.
    return std::ranges::all_of(PlayerExperience::CurrentLevelUpConditions(), &LevelUpCondition::IsReady);
}

}

// The table

std::array<Expression::Arg, 2> PlayerExperience::LevelData::GetExpressionArguments(int level) const {
    // In a block that starts at 10, level 12 gives L = 12 and LL = 2. Below the first block LL is
    // negative.
    return {{{"L", level}, {"LL", level - Level}}};
}

std::vector<LevelReward> PlayerExperience::LevelData::GetRewards(int level) const {
    std::vector<Reward> rewards;
    for (const RewardDynamic& reward : RewardDynamicList)
        rewards.push_back(reward.AsReward(GetExpressionArguments(level)));
    return rewards;
}

PlayerExperience& PlayerExperience::Table() {
    static Ref<PlayerExperience> table;
    // The table found first is kept while this reference holds, so the settings must be there
    // before anyone asks. Otherwise the empty default goes on answering.
    if (!table) table = Instance() ? Instance() : &Assets::Keep(Make<PlayerExperience>());
    return *table;
}

const PlayerExperience::LevelData* PlayerExperience::GetLevelData(int level) {
    const std::vector<LevelData>& blocks = Table().levels;
    // With blocks at 1, 10 and 20, level 15 finds the block at 10. This relies on the ascending
    // order. The result points into the vector, which must not change while currentLevelData is in
    // use.
    for (const LevelData& block : blocks | std::views::reverse)
        if (block.Level <= level) return &block;
    return blocks.empty() ? nullptr : &blocks.front();
}

double PlayerExperience::ExpAtLevel(int level) {
    const LevelData* block = GetLevelData(level);
    return block ? block->Experience(level) : 0;
}

double PlayerExperience::MaxExp() { return Table().levels.empty() ? -1 : ExpAtLevel(PlayerLevel()); }

double PlayerExperience::ExpBetweenLevels(int from, int to) {
    double sum = 0;
    // The first level counts and the last doesn't: with the formula "L * 100", from 3 to 5 is 300
    // + 400 = 700. When from isn't below to, the sum is 0.
    for (int level = from; level < to; ++level) sum += ExpAtLevel(level);
    return sum;
}

ItemList PlayerExperience::RewardsAtLevel(int level) {
    const LevelData* block = GetLevelData(level);
    if (!block) return {};
    std::vector<Reward> rewards = block->GetRewards(level);
    return {rewards.begin(), rewards.end()};
}

// Following the player

void PlayerExperience::Install() {
    Player::OnBeforeLoad.AddOnce<&PlayerDeinit>();
    Player::OnLoaded.AddOnce<&PlayerInit>();
    PlayerItems::OnGlobalItemsUpdate.AddOnce<&OnItemsModified>();
}

void PlayerExperience::PlayerDeinit(Player& player, bool) {
    if (!Player::IsCurrent(&player)) return;
    Table().DeinitConditions();
    Table().lastRewardStack.clear();  // the counters will begin with them
}

void PlayerExperience::PlayerInit(Player& player, bool) {
    if (!Player::IsCurrent(&player)) return;
    // This has to come before the level-up attempt, which needs the block set here. Experience
    // gained during the load raised no level for the same reason.
    Table().InitConditions(player.Level());
    // The experience may have been gathered under another table.
    if (Table().AutomaticLevelUp) TryIncreaseLevel();
}

void PlayerExperience::OnItemsModified(int id, double count, SceneObject*) {
    if (count > 0 && id == Item::ExperienceID() && Table().AutomaticLevelUp) TryIncreaseLevel();
}

// Levelling up

std::vector<LevelReward> PlayerExperience::CurrentLevelUpRewards() {
    const LevelData* block = Table().currentLevelData;
    return block ? block->GetRewards(PlayerLevel()) : std::vector<Reward>();
}

bool PlayerExperience::IsLevelUpAvailable() {
    return Table().currentLevelData && PlayerLevel() < Maxlevel() && HeldExperience() >= MaxExp() &&
           AreConditionsReady();
}

bool PlayerExperience::TryIncreaseLevel() {
    PlayerExperience& table = Table();
    // Experience among the rewards leads back here before the level has risen. The running loop will find it.
    if (table.isIncreasing || !IsLevelUpAvailable()) return false;
    table.isIncreasing = true;
    Guarded(&table, [&] {
        // With "L * 100", 350 experience at level 1 pays 100 and then 200, leaving 50 at level 3,
        // provided that the surplus is kept and the rewards add none.
        Player& player = *Player::Current();
        while (player.Level() < table.maxLevel && table.CompleteLevel(player)) table.InitConditions(player.Level());
    });
    table.isIncreasing = false;
    return true;
}

bool PlayerExperience::CompleteLevel(Player& player) {
    double need = MaxExp(), held = HeldExperience();
    // Without the test for 0, a formula that yields 0 would carry the player up to the highest
    // level for nothing.
    if (need <= 0 || need > held) return false;
    PlayerItems& items = *PlayerItems::Get(&player);
    items.RemoveItem(Item::ExperienceID(), ClearExtraExpOnLevelUp ? held : need, nullptr, DisplayType::Hidden);
    // Must precede SetLevel, because GiveRewards looks the rewards up by the player's present
    // level, the one being completed.
    GiveRewards(items);
    player.SetLevel(player.Level() + 1);
    // Otherwise the bar tells, when it gets there.
    if (!AutomaticLevelUp) LevelUpAnimationFinished(player.Level());
    return true;
}

void PlayerExperience::GiveRewards(PlayerItems& items) {
    // The items are added at once, while their effects are collected up to EffectDelayEnd.
    PlayerItems::EffectDelayBegin();
    items.AddItems(RewardsAtLevel(PlayerLevel()), nullptr, ProcessMethod::NoCheck, DisplayType::Drop);
    PlayerItems::EffectStack held = PlayerItems::EffectDelayEnd();
    // The newest rewards go to the front, ahead of those from levels completed earlier and not yet
    // shown.
    lastRewardStack.insert(lastRewardStack.begin(), held.begin(), held.end());
}

void PlayerExperience::LevelUpAnimationFinished(int level) {
    Player::OnLevelUpAnimationCall(*Player::Current(), level);
}

void PlayerExperience::ApplyRewardEffects(SceneObject* source) {
    // Emptied before the effects run, so nothing is shown twice, and rewards added meanwhile start
    // a fresh stack.
    PlayerItems::EffectStack held = std::exchange(Table().lastRewardStack, {});
    for (PlayerItems::OnItemUpdateStack& change : held) change.Object = source;
    PlayerItems::EffectDelayExecute(std::move(held));
}

// Conditions

std::span<const Owned<LevelUpCondition>> PlayerExperience::CurrentLevelUpConditions() {
    if (const LevelData* block = Table().currentLevelData) return block->Conditions;
    return {};
}

void PlayerExperience::InitConditions(int level) {
    DeinitConditions();
    currentLevelData = GetLevelData(level);
    if (!currentLevelData) return;
    for (Condition* condition : currentLevelData->Conditions) {
        condition->Init(currentLevelData->GetExpressionArguments(level));
        // Subscribed after Init, so progress that a condition sets while it begins isn't reported
        // before the others are running. One report for all follows the loop.
        condition->OnUpdate.AddOnce<&PlayerExperience::ConditionsUpdated>(this);
    }
    ConditionsUpdated();
}

void PlayerExperience::DeinitConditions() {
    for (Condition* condition : CurrentLevelUpConditions()) {
        // Unsubscribed first, so progress set while the condition ends raises no report.
        condition->OnUpdate.Remove<&PlayerExperience::ConditionsUpdated>(this);
        condition->Deinit();
    }
    // Cleared last, since the loop above finds the conditions through it.
    currentLevelData = nullptr;
}

void PlayerExperience::ConditionsUpdated() { OnLevelUpConditionUpdated(AreConditionsReady()); }
