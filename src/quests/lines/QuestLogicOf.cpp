/*
 * Picks the tier of a quest objective that applies at a level, and keeps that choice when the
 * quest begins or is saved. InitObjectives chooses only while nothing is chosen or when forced. If
 * no tier fits, beginning the objective leaves it waiting for a level-up, which tries again.
 */
#include "quests/lines/QuestLogicOf.h"

#include "engine/system/Log.h"
#include "state/player/Player.h"

FIELDS(Objective, Level)
FIELDS(QuestLogicTiered, singleObjective)

JsonObject Objective::Serialize() const { return {{"l", Level}}; }
void Objective::Deserialize(const JsonObject& json) { Level = json.Get("l", 0); }

void QuestLogicTiered::GenerateQuest() {
    QuestActions* stage = OwnerActions();
    if (stage && stage->LevelFixed > 0) GenerateQuest(stage->LevelFixed);
    else GenerateQuest(Player::Current() ? Player::Current()->Level() : 1);
}

void QuestLogicTiered::GenerateQuest(int level) {
    if (!TierAt(0)) Log::Error("Quests Branch/Linear does not have any objectives!", this);
    std::optional<size_t> last;
    for (size_t i = 0; TierAt(i); ++i)
        if (TierAt(i)->Level <= level) last = i;
    // With tiers for levels 1, 5 and 10, level 7 gives index 1. When no tier fits, the empty value
    // clears any earlier choice.
    Choose(last);
}

void QuestLogicTiered::InitObjectives(bool forced) {
    if (Chosen() && !forced) return;
    GenerateQuest();
    if (Chosen()) Chosen()->OnGenerate();
    OnGenerate();
}

void QuestLogicTiered::OnBegin() {
    InitObjectives(false);
    AddPause();
    if (Chosen()) StartOrAbandon();
    else Player::OnLevelUp.AddOnce<&QuestLogicTiered::OnLevelUp>(this);
}

void QuestLogicTiered::OnLevelUp() {
    Player::OnLevelUp.Remove<&QuestLogicTiered::OnLevelUp>(this);
    if (!IsPlaying() || IsComplete()) return;  // it was skipped or stopped meanwhile
    // Without clearing the choice, InitObjectives(false) in OnBegin would keep it and never look
    // at the new level.
    Choose(std::nullopt);
    OnBegin();
}

JsonObject QuestLogicTiered::Serialize() {
    JsonObject json = QuestLogic::Serialize();
    if (!Chosen()) InitObjectives(false);
    if (JsonObject tier = Chosen() ? Chosen()->Serialize() : nullptr) json.Set("obj", tier);
    return json;
}

void QuestLogicTiered::Deserialize(const JsonObject& json) {
    GenerateQuest();
    QuestLogic::Deserialize(json);
    JsonObject tier = json.GetObject("obj");
    if (tier && !Chosen()) ChooseBlank();
    if (Chosen()) Chosen()->Deserialize(tier);
}
