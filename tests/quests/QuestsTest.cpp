/*
 * Supplies the quest tests with two steps, a chore that counts units of work and a claim that puts
 * the reward up, and with helpers that write quests and lines as JSON. The constructor subscribes
 * listeners that turn the manager's events into signed names in the shared list. Quests must be
 * written before Start, which loads the player.
 */
#include "QuestsTest.h"

FIELDS(ChoreTier, Count, Bonus)
FIELDS(Chore)
FIELDS(Claim, lingers)

void ChoreTier::OnGenerate() { heapAtChoice = Chore::heap; }

JsonObject ChoreTier::Serialize() const {
    JsonObject json = Objective::Serialize();
    json.Set("p", progress);
    return json;
}

void ChoreTier::Deserialize(const JsonObject& json) {
    Objective::Deserialize(json);
    progress = json.Get("p", 0);
}

std::optional<QuestActions::Objective> Chore::GetObjectivesInfo() {
    if (!Obj()) return std::nullopt;
    return QuestActions::Objective(this, "chore", Obj()->progress, Obj()->Count);
}

void Chore::OnQuestBegin() {
    QuestLogicOf::OnQuestBegin();
    // Subscribing here rather than at the chore's turn makes work count while an earlier step
    // still holds the stage.
    Work.Add<&Chore::OnWork>(this);
}

void Chore::OnObjectiveStart() {
    // Covers a count of 0 and work finished before the turn came; OnWork reuses it as its check
    // for the end.
    if (Obj()->progress >= Obj()->Count) Complete();
}

void Chore::OnWork() {
    if (!Obj()) return;
    ++Obj()->progress;
    OnProgressUpdate();
    OnObjectiveStart();
}

void Claim::Begin() {
    // Subscribed before the reward is put up, so a claim made during that call is heard too.
    QuestManager::OnQuestClaimed.AddOnce<&Claim::OnClaimed>(this);
    QuestManager::Current()->PutReward(static_cast<QuestActions*>(Root())->Orders);
}

void Claim::OnClaimed(QuestData& quest, const ItemList&) {
    // The event comes for claims of other quests as well.
    if (!lingers && static_cast<QuestActions*>(Root())->OwnerQuest == &quest) Complete();
}

template <char Sign> static void HearQuest(QuestData& quest) { QuestsTest::heard.push_back(Sign + quest.Name()); }
static void HearClaim(QuestData& quest, const ItemList&) { HearQuest<'$'>(quest); }
static void HearEnd(QuestActionsOrder& order) { HearQuest<'-'>(*order.OwnerQuest); }
static void HearBegin(QuestActionsOrder& order, bool isNew) {
    isNew ? HearQuest<'+'>(*order.OwnerQuest) : HearQuest<'~'>(*order.OwnerQuest);
}

QuestsTest::QuestsTest() {
    HideData("tables/quests");
    QuestManager::OnQuestPending.Add<&HearQuest<'?'>>();
    QuestManager::OnQuestBegin.Add<&HearBegin>();
    QuestManager::OnQuestWaitForClaim.Add<&HearQuest<'!'>>();
    QuestManager::OnQuestClaimed.Add<&HearClaim>();
    QuestManager::OnQuestComplete.Add<&HearEnd>();
}

void QuestsTest::Quest(char name, std::string_view members, std::vector<std::string> stages) {
    std::string list, text(1, name);
    for (const std::string& steps : stages) list += R"({ "children": [)" + steps + "] },";
    // The id counts from 1, so "c" is 3, and names must be lower-case letters. The members stand
    // last because a repeated "stages" or "Reward" there replaces the default.
    Data(Format("tables/quests/{0}.json", text),
         Format(R"({ "id": {0}, "Title": "{1}", "Reward": { "coins": 10 }, "stages": [ {2} ], {3} })", name - 'a' + 1,
                "title_" + text, list, members));
}

std::string QuestsTest::Line(std::string_view letters, std::string_view members) {
    std::string names;
    for (char letter : letters) names += Format(R"("{0}",)", std::string(1, letter));
    return Format(R"({ "Key": "{0}", "quests": [ {1} ], "UseQuestPending": false, {2} },)", letters, names, members);
}

void QuestsTest::Start(std::string_view lines, int cap) {
    Data("templates/sections/QuestManager.json",
         Format(R"({ "questManager": { "isEnabled": true, "MaxQuestsActive": {0}, "QuestGroups": [ {1} ] } })", cap,
                lines));
    StartPlayer();
}

Chore& QuestsTest::ChoreOf(char name, int stage, size_t index) {
    // A quest that isn't running throws here; a step of another type throws in the cast.
    if (!Running(name)) throw std::runtime_error("The quest isn't running");
    return dynamic_cast<Chore&>(*Running(name)->GetStage(stage)->logic.at(index));
}

void QuestsTest::Work(int times) {
    while (times-- > 0) Chore::Work();
}

std::string QuestsTest::Heard() {
    std::string all;
    for (const std::string& entry : std::exchange(heard, {})) all += (all.empty() ? "" : " ") + entry;
    return all;
}
