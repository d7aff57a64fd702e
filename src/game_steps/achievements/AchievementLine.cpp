/*
 * Fills one row of the achievement list and handles its claim button. OnShow takes the achievement
 * and the callback out of the row's data and gives them to Init, which sets the texts, reward,
 * progress and medals. A click goes through TakeRewards, which claims, draws the row again and
 * then runs the callback.
 */
#include "game_steps/achievements/AchievementLine.h"

#include "core/language/Language.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game_steps/achievements/Achievement.h"
#include "presentation/tweens/TweenScaleMulti.h"
#include "state/items/ItemData.h"
#include "ui/bars/Slider.h"
#include "ui/lists/GUIList.h"
#include "ui_widgets/tiles/ItemPrefab.h"

FIELDS(AchievementLine, achievementTitle, achievementDescription, scoreCount, icon, takeRewardButton, progressSlider,
       progressPanel, rewardList, medals, tickDone)

static constexpr float popSeconds = 0.2f;

Achievement* AchievementLine::Shown() const { return myAchieve; }
Button* AchievementLine::TakeRewardButton() const { return takeRewardButton; }

void AchievementLine::OnWake() {
    tweener = TweenScaleMulti::Begin(GetObject(), popSeconds, Vector3(1), {Vector3(0.1f), Vector3(1.1f), Vector3(1)});
}

void AchievementLine::OnEnable() {
    // A row that is enabled again replays its pop from the start: scale 0.1, then 1.1, then 1,
    // within 0.2 seconds. The tween has to exist by now, which OnWake sees to.
    tweener->ResetToBeginning();
    tweener->PlayForward();
    takeRewardButton->OnClick.AddOnce<&AchievementLine::TakeRewards>(this);
}

// This clears the whole button, including listeners that others have added to it.
void AchievementLine::OnDisable() { takeRewardButton->RemoveAllListeners(); }

void AchievementLine::OnShow() {
    if (const Info* info = data.As<Info>(); info && info->Achievement) Init(*info->Achievement, info->CheckDone);
}

void AchievementLine::Init(Achievement& achievement, Callback<> action) {
    Init();
    checkDone = std::move(action);
    myAchieve = &achievement;
    if (icon) icon->SetSprite(achievement.icon);
    achievementTitle->SetText(achievement.name.Text());
    achievementDescription->SetText(Language::Get(achievement.name.tag + "_info", achievement.maxProgress()));
    ShowReward(achievement);
    ShowProgress(achievement);
    // A medal lights up when its goal is reached, claimed or not: with goals of 10, 50 and 100, a
    // progress of 60 lights two. Medals beyond the ladder's end stay off.
    for (size_t i = 0; i < medals.size(); ++i)
        if (medals[i])
            medals[i]->SetEnabled(i < achievement.levels.size() && achievement.progress >= achievement.levels[i].goal);
}

void AchievementLine::ShowReward(const Achievement& achievement) {
    // After the final claim Rung() still gives the last rung, whose reward would otherwise be
    // offered again.
    const AchievementLevel* rung = achievement.RewardDone ? nullptr : achievement.Rung();
    const bool pays = rung && !rung->reward.empty() && rung->reward.front();
    rewardList->GetObject().SetActive(pays);
    if (!pays) return;
    // The row has one cell for the reward, and its last item fills it.
    const Item& last = rung->reward.back();
    rewardList->GetItem<ItemPrefab>(0)->ShowPlain(last.Data(), "+" + ToText(last.Count()));
}

void AchievementLine::ShowProgress(const Achievement& achievement) {
    const bool isMax = achievement.RewardDone;
    const int goal = achievement.maxProgress();
    // Tick, button and progress panel take turns: all claimed, goal reached, goal still ahead.
    // When the level names no rung, none of the three shows.
    tickDone->GetObject().SetActive(isMax);
    takeRewardButton->GetObject().SetActive(achievement.CanClaim());
    progressPanel->SetActive(!isMax && !achievement.done());
    scoreCount->SetText(isMax ? "Max" : Format("{0}/{1}", achievement.progress, goal));
    // A goal below 1 can't be divided by and shows a full bar; progress beyond the goal is cut to
    // 1.
    progressSlider->SetValue(isMax || goal < 1 ? 1 : Clamp01(float(achievement.progress) / float(goal)));
}

// The action fills the list anew, which may give this line to another achievement.
void AchievementLine::TakeRewards() {
    if (!myAchieve) return;
    myAchieve->GetReward();
    Init(*myAchieve, checkDone);
    // A copy, because refilling this row replaces checkDone while the action is still running.
    const Callback<> action = checkDone;
    action();
}
