/*
 * Runs one stage of a quest and reports on it: its progress lines, its reward and its saved state.
 * Nearly everything is derived from the list in logic, which OnLoaded fills when data leaves it
 * empty; entries may be null, so the loops check them. GetObjectives builds fresh lines on each
 * call, and IsComplete is judged from those. The sequence in Orders gives the stage its index,
 * which decides whether it already lies behind the running one.
 */
#include "quests/lines/QuestActions.h"

#include "camera/InputRestrictions.h"
#include "economy/experience/PlayerExperienceHelper.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "quests/lines/QuestActionsOrder.h"
#include "quests/lines/QuestData.h"
#include "quests/lines/QuestLogic.h"
#include "state/items/PlayerItems.h"
#include "ui/pointers/FloatingGUI.h"

FIELDS(QuestActions, LevelFixed, OwnerQuest, logic, easyModeAllowed, WindowStatus, Skip, Orders, easyMode, putRewardRef)
FIELDS(QuestActions::QuestRewardReciever, CollectMode)

static constexpr int hashPerObjective = 100;

// Progress lines

QuestActions::Objective::Objective(QuestLogic* owner, std::string text, std::string hint, Sprite* icon, double progress,
                                   double max)
    : Owner(owner), Text(std::move(text)), Hint(std::move(hint)), Progress(progress), MaxProgress(max), icon(icon) {}
QuestActions::Objective::Objective(QuestLogic* owner, std::string text, double progress, double max)
    : Objective(owner, std::move(text), "", nullptr, progress, max) {}
QuestActions::Objective::Objective(QuestLogic* owner, std::string text, Sprite* icon, double progress, double max)
    : Objective(owner, std::move(text), "", icon, progress, max) {}
QuestActions::Objective::Objective(QuestLogic* owner, std::string text, std::string hint, double progress, double max)
    : Objective(owner, std::move(text), std::move(hint), nullptr, progress, max) {}
QuestActions::Objective::Objective(QuestLogic* owner, std::string text, std::string hint, Sprite* icon, bool done)
    : Objective(owner, std::move(text), std::move(hint), icon, done ? 1 : 0, 1) {}
QuestActions::Objective::Objective(QuestLogic* owner, std::string text, bool done)
    : Objective(owner, std::move(text), "", nullptr, done) {}
QuestActions::Objective::Objective(QuestLogic* owner, std::string text, Sprite* icon, bool done)
    : Objective(owner, std::move(text), "", icon, done) {}
QuestActions::Objective::Objective(QuestLogic* owner, std::string text, std::string hint, bool done)
    : Objective(owner, std::move(text), std::move(hint), nullptr, done) {}

bool QuestActions::Objective::IsSkipped() const { return Owner && Owner->IsSkipped; }

void QuestActions::Objective::Skip() const {
    if (Owner) Owner->Skip();
}

void QuestActions::Objective::Show() const {
    if (Owner) Owner->Show();
}

// With 3 of 10 done and a price of 50, the rest costs 7 * 50 / 10 = 35. Progress beyond either end
// is clamped, and a finished objective still costs 1.
int QuestActions::Objective::ScalePrice(int price) const {
    if (MaxProgress <= 0) return 1;
    // Divided last, so that a whole result isn't rounded up for an error in its last digit.
    return std::max(1, CeilTo(std::clamp(MaxProgress - Progress, 0.0, MaxProgress) * price / MaxProgress));
}

Sprite* QuestActions::Objective::Icon() const {
    QuestActions* stage = Owner ? Owner->OwnerActions() : nullptr;
    // The quest's icon is stored once found, which is why the field is mutable; a later change of
    // the quest's icon doesn't reach this line.
    if (!icon && stage && stage->OwnerQuest) icon = stage->OwnerQuest->icon;
    return icon;
}

void QuestActions::Objective::SetIcon(Sprite* value) { icon = value; }

// The stage

bool QuestActions::IsCutsceneActive() {
    // Judges only the first active tutorial, and only while clicks are restricted. A quest stage
    // counts if it has no objectives and is weak; any other tutorial counts if it is not weak.
    if (Active().empty() || !InputRestrictions::IsRestricted(InputRestrictions::Restrictions::Clicks)) return false;
    TutorialBase* first = Active().front();
    if (auto* stage = dynamic_cast<QuestActions*>(first)) return !stage->IsConditionalStage() && stage->IsWeak();
    return first && !first->IsWeak();
}

void QuestActions::OnLoaded() {
    TutorialBase::OnLoaded();
    if (logic.empty())
        for (QuestLogic* objective : GetObject().GetComponentsBelow<QuestLogic>(true)) logic.push_back(objective);
}

int QuestActions::Index() const {
    // Without a sequence the loop never runs, so the result is -1, the same as for a stage its
    // sequence doesn't hold.
    for (int i = 0; Orders && i < std::ssize(Orders->Acts); ++i)
        if (Orders->GetStage(i) == this) return i;
    return -1;
}

std::string QuestActions::QuestName() const { return OwnerQuest ? OwnerQuest->Name() : ""; }

std::string QuestActions::ToString() const {
    return Format("{0} STG[{1}]", QuestName(), Orders ? ToText(Index()) : "?");
}

// Stage 2 of quest 14 gives "14_2"; a stage without a quest starts with -1.
std::string QuestActions::InstancePrefix() const {
    return Format("{0}_{1}", OwnerQuest ? OwnerQuest->id : -1, Index());
}

void QuestActions::OnBegin() {
    OnGlobalQuestActionBegin(QuestName(), Index());
    // Listeners run first and may stop the stage, in which case its steps must not begin.
    if (IsPlaying()) TutorialBase::OnBegin();
}

void QuestActions::OnStop() {
    OnGlobalQuestActionEnd(QuestName(), Index());
    FloatingGUI::ClearVisible(this);
    TutorialBase::OnStop();
}

void QuestActions::Abandon() {
    // Without a sequence only this stage is stopped. With one, the sequence is marked complete
    // before it is stopped.
    if (Orders) {
        Orders->IsComplete = true;
        Orders->Stop();
    }
    Stop();
}

std::vector<QuestActions::Objective> QuestActions::GetObjectives() const {
    std::vector<Objective> lines;
    lines.reserve(logic.size());
    for (QuestLogic* objective : logic)
        if (auto line = objective ? objective->GetObjectivesInfo() : std::nullopt) lines.push_back(std::move(*line));
    // What he handed in or spent since doesn't undo it: nothing would ever be asked for again, nor the reward be paid.
    const QuestActions* running = Orders ? Orders->Active() : nullptr;
    // Only stages before the running one are topped up to their maximum; the running stage and
    // later ones show their real progress.
    if (running && Index() < running->Index())
        for (Objective& line : lines) line.Progress = std::max(line.Progress, line.MaxProgress);
    return lines;
}

// A stage without lines counts as complete, since all_of holds for an empty list.
bool QuestActions::IsComplete() const { return std::ranges::all_of(GetObjectives(), &Objective::IsComplete); }

// An experience entry with a count of zero or less means "enough for the next level" and is filled
// in from the current player; without a player it keeps its count. Bonuses are merged afterwards,
// so they add to the filled-in amount.
ItemList QuestActions::GetReward() const {
    ItemList reward;
    if (OwnerQuest) PlayerItems::AddItemsToListWithoutDuplicates(OwnerQuest->Reward, reward);
    // Items come whole, and rounding down would leave him just short of the level.
    for (const Item& item : reward)
        if (item.Id() == Item::ExperienceID() && item.Count() <= 0 && Player::Current())
            item.SetCount(std::ceil(PlayerExperienceHelper::ExpNeedToLevel(*Player::Current())));
    for (QuestLogic* objective : logic)
        if (objective) PlayerItems::AddItemsToListWithoutDuplicates(objective->GetBonusReward(), reward);
    return reward;
}

void QuestActions::Show() {
    // The step now running takes precedence; otherwise the first objective in list order that is
    // playing is shown.
    if (auto* current = dynamic_cast<QuestLogic*>(CurrentStage())) return current->Show();
    for (QuestLogic* objective : logic)
        if (objective && objective->IsPlaying()) return objective->Show();
    Log::Warning("No targets or logic. Can't say what to show", this);
}

// Two objectives and 3 steps give 203. CompareHash divides by 100, so 203 and 205 match while 303
// doesn't: steps may be added without losing saved progress, as long as there are fewer than 100.
int QuestActions::GetSaveHash() const { return int(Stages.size() + hashPerObjective * logic.size()); }
bool QuestActions::CompareHash(int a, int b) { return a / hashPerObjective == b / hashPerObjective; }

JsonObject QuestActions::Serialize() {
    if (logic.empty()) return nullptr;
    JsonArray states;
    // A null objective still takes a place, because Deserialize matches states to objectives by
    // position.
    for (QuestLogic* objective : logic) states.Add(objective ? JsonValue(objective->Serialize()) : JsonValue());
    return {{"d", states}, {"h", GetSaveHash()}, {"l", LevelFixed}};
}

void QuestActions::Deserialize(const JsonObject& json) {
    // Read before the hash check, so the level is restored even when the saved objectives are
    // rejected. Saves without one take the current player's level, or 0 when there is no player.
    LevelFixed = json.Get("l", Player::Current() ? Player::Current()->Level() : 0);
    JsonArray states = json.GetArray("d");
    if (!states || !CompareHash(json.Get("h", 0), GetSaveHash())) return;
    for (size_t i = 0; i < logic.size(); ++i)
        if (logic[i]) logic[i]->Deserialize(states[i].AsObject());
}

// Authoring

void QuestActions::SetEasyModeAllowed(bool value) {
    easyModeAllowed = value;
    // Easy mode can't outlast its permission, but allowing it again doesn't switch it back on.
    if (!value) easyMode = false;
}

QuestActions::QuestRewardReciever* QuestActions::PutRewardRef() {
    // Outside easy mode this only returns what was set. In easy mode the first call that finds a
    // reward step also edits Stages: the step moves to the end if the stage has objectives and is
    // destroyed otherwise. AutoCollect and SetAutoCollect come through here, so even asking for
    // the mode can reorder the steps.
    if (putRewardRef || !easyMode) return putRewardRef;
    for (TutorialStage* step : Stages)
        if ((putRewardRef = dynamic_cast<QuestRewardReciever*>(step))) break;
    if (QuestRewardReciever* step = putRewardRef) {
        std::erase(Stages, step);
        if (IsConditionalStage()) Stages.push_back(step);
        else step->Destroy();
    }
    return putRewardRef;
}

QuestActions::AutoCollectMode QuestActions::AutoCollect() {
    return PutRewardRef() ? putRewardRef->CollectMode : AutoCollectMode::Manual;
}

void QuestActions::SetAutoCollect(AutoCollectMode value) {
    // Without a reward step the value is dropped, and AutoCollect goes on answering Manual.
    if (PutRewardRef()) putRewardRef->CollectMode = value;
}
