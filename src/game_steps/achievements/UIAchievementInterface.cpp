/*
 * Fills a pooled, scrolling list with the achievements on offer and keeps a counter of claimed
 * rungs. Opening passes TryOpen, then OnOpen, which either calls ShowAll or opens a substitute
 * window. ShowAll restarts the Load routine, and each entry carries a callback to ShowAll, so a
 * line can have the whole list rebuilt. The pool's show and hide events keep allAchievments equal
 * to the lines in sight, and GetLine searches these before it asks the pool.
 */
#include "game_steps/achievements/UIAchievementInterface.h"

#include "core/time/Delay.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "engine/ui/Button.h"
#include "engine/ui/Frame.h"
#include "engine/ui/Text.h"
#include "game_steps/achievements/AchievementManager.h"
#include "ui/scrolling/PooledScrollPanel.h"
#include "ui_widgets/messages/SoaringText.h"

FIELDS(UIAchievementInterface, closeButton, doneCount, achievementsPool, windowWhenNothingDone)
METHODS(UIAchievementInterface, ForceOpen)

void UIAchievementInterface::OnWake() {
    instance = this;
    closeButton->OnClick.AddOnce<&UIAchievementInterface::CloseWindow>(this);
    achievementsPool->OnItemShow.AddOnce<&UIAchievementInterface::OnLineShown>(this);
    achievementsPool->OnItemHide.AddOnce<&UIAchievementInterface::OnLineHidden>(this);
}

PooledScrollPanel* UIAchievementInterface::AchievementsPool() const { return achievementsPool; }

void UIAchievementInterface::OnLineShown(IPooledScrollPanelItem& line) {
    // Items of another type cast to null and are left out, so GetLine deals only with achievement
    // lines.
    if (auto* shown = dynamic_cast<AchievementLine*>(&line)) allAchievments.push_back(shown);
}

void UIAchievementInterface::OnLineHidden(IPooledScrollPanelItem& line) {
    std::erase(allAchievments, dynamic_cast<AchievementLine*>(&line));
}

bool UIAchievementInterface::TryOpen() {
    const AchievementManager* achievements = AchievementManager::Current();
    if (!achievements) return false;
    // A locked list refuses to open and shows a text with the level at which it appears. Without a
    // manager the refusal is silent.
    if (achievements->IsUnlocked()) return true;
    SoaringText::Show(achievements->appearLevel, 1);
    return false;
}

void UIAchievementInterface::OnOpen() {
    const auto& all = AchievementManager::Current()->Achivements();
    const bool anyDone = std::ranges::any_of(all, [](const Achievement* one) { return one && one->done(); });
    // One done achievement, a forced opening or the lack of a substitute is enough to show the
    // list.
    if (anyDone || forceOpen || !windowWhenNothingDone) return ShowAll();
    // The type is copied into the callback, so the delayed call doesn't read the field again.
    Delay::Call({this, [type = windowWhenNothingDone.Type()] {
                     if (WindowBase* window = GetElement(*type)) window->Open();
                 }});
}

void UIAchievementInterface::OnClose() { allAchievments.clear(); }

void UIAchievementInterface::ForceOpen() {
    forceOpen = true;
    // The flag is static and must last only for this one Open(). Finally lowers it on every way
    // out, so the next ordinary opening is judged afresh. It works only as long as OnOpen runs
    // inside Open().
    Finally opened([] { forceOpen = false; });
    Open();
}

void UIAchievementInterface::ShowAll() {
    isLoading = true;
    allAchievments.clear();
    // An earlier Load may still be waiting for its frame. It must stop before the new one starts,
    // or both would fill sortedList and the pool. This also ends any other routine of the window.
    StopAllRoutines();
    StartRoutine(Load());
}

Routine UIAchievementInterface::Load() {
    doneCount->SetText("");
    co_await NextFrame();

    int done = 0, total = 0;
    sortedList.clear();
    for (Achievement* achievement : AchievementManager::Instance()->Achivements()) {
        // Null entries must be dropped here, because the sort below dereferences each achievement.
        if (!achievement || !achievement->IsOffered()) continue;
        sortedList.push_back({achievement, {this, [this] { ShowAll(); }}});
        // Both sums cover only what is offered. Two achievements with 3 and 5 levels, of which 2
        // and 1 rungs are claimed, give "3/8".
        done += achievement->ClaimedRungs();
        total += int(achievement->levels.size());
    }
    // Stable, so achievements that compare as equal keep the manager's order and don't swap places
    // at each rebuild.
    std::ranges::stable_sort(sortedList, [](const AchievementLine::Info& a, const AchievementLine::Info& b) {
        return Achievement::compare(*a.Achievement, *b.Achievement) < 0;
    });
    achievementsPool->Set(sortedList, true);
    doneCount->SetText(Format("{0}/{1}", done, total));
    co_await NextFrame();
    LoadAll();
}

AchievementLine* UIAchievementInterface::GetLine(const Achievement* achievement, bool scroll) {
    auto shows = [&](const AchievementLine* line) { return line && line->Shown() == achievement; };
    if (auto line = std::ranges::find_if(allAchievments, shows); line != allAchievments.end()) return *line;
    if (!scroll || !achievement) return nullptr;
    // Reached only when no visible line shows the achievement. The search goes by the entry's
    // data, since an entry out of sight has no line yet. A null result passes through the cast as
    // null.
    return dynamic_cast<AchievementLine*>(achievementsPool->Find<AchievementLine::Info>(
        [&](const AchievementLine::Info& info) { return info.Achievement == achievement; }, true));
}

std::vector<int> UIAchievementInterface::FirstDone() {
    constexpr int usualRungs = 3;
    std::vector<int> places;
    int claimed = 0;
    const auto& all = AchievementManager::Instance()->Achivements();
    // The places are indexes into the manager's own list, not into sortedList. Null entries are
    // skipped but still take up an index: with null at 0 and claimable ones at 1 and 3, the result
    // is {1, 3}.
    for (int i = 0; i < std::ssize(all); ++i) {
        const Achievement* achievement = all[size_t(i)];
        if (!achievement) continue;
        if (achievement->CanClaim()) places.push_back(i);
        claimed += achievement->level;
    }
    doneCount->SetText(Format("{0}/{1}", claimed, usualRungs * std::ssize(all)));
    return places;
}

int UIAchievementInterface::AnimationDurationByCount(float distance) {
    // The bounds belong to the larger step: 199 gives 42, 200 gives 83 and 800 gives 124.
    return distance < 200 ? 42 : distance < 800 ? 83 : 124;
}

Routine UIAchievementInterface::UpdateScroll(Ref<Frame> element) {
    const int step = AnimationDurationByCount(std::abs(currentX - newval));
    Log::Info(ToText(step), this);
    while (element && currentX < newval) {
        currentX += float(step);
        element->GetObject().SetLocalPosition({0, currentX, 0});
        if (newval <= currentX) StopAllRoutines();
        co_await Seconds(0.05f);
    }
}
