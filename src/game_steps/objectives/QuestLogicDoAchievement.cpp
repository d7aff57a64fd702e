/*
 * Looks through the achievements for one that has a rung and is done, and keeps the finding in
 * isDone. Check is entered from both starts, of listening and of the objective: it completes if
 * something is done, and otherwise subscribes to the manager's ready event, whose handler ends in
 * Check again.
 */
#include "game_steps/objectives/QuestLogicDoAchievement.h"

#include "camera/ExShow.h"
#include "core/language/Language.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "game_steps/achievements/AchievementManager.h"
#include "state/entities/PlayerEntities.h"

FIELDS(QuestLogicDoAchievement)
CONSTANTS(QuestLogicDoAchievement, Name, Description)

Sprite* QuestLogicDoAchievement::AchievementsIcon() {
    const AchievementManager* manager = AchievementManager::Current();
    const EntityData* building = manager ? manager->AchievementBuildingType() : nullptr;
    return building ? building->icon.Get() : nullptr;
}

void QuestLogicDoAchievement::ShowAchievements(const Object* owner) {
    const AchievementManager* manager = AchievementManager::Current();
    const PlayerEntities* farm = PlayerEntities::Current();
    const EntityData* building = manager ? manager->AchievementBuildingType() : nullptr;
    if (farm && building) ExShow::ShowObject(owner, farm->GetEntity(building));
}

bool QuestLogicDoAchievement::IsAnyDone() {
    AchievementManager* manager = AchievementManager::Current();
    return manager && std::ranges::any_of(manager->Achivements(), [](const Achievement* achievement) {
               return achievement && achievement->Rung() && achievement->done();
           });
}

void QuestLogicDoAchievement::Check() {
    // Stopping first keeps a single subscription, since Check runs from two starts and once more
    // after each event.
    heard.Stop();
    isDone = isDone || IsAnyDone();
    if (isDone) Complete();
    else if (AchievementManager* manager = AchievementManager::Current())
        heard.To<&QuestLogicDoAchievement::OnReady>(manager->OnAchievementReady);
}

void QuestLogicDoAchievement::OnReady(int) {
    // The achievements are asked anew, as the event alone proves nothing: if none is done at this
    // moment, Check subscribes again and the wait goes on.
    isDone = IsAnyDone();
    if (isDone) OnProgressUpdate();
    Check();
}

std::optional<QuestActions::Objective> QuestLogicDoAchievement::GetObjectivesInfo() {
    // IsAnyDone is asked as well, so a goal shows as reached even before Check has stored it.
    return QuestActions::Objective(this, Language::Get("QuestDoAchievement"), AchievementsIcon(),
                                   isDone || IsAnyDone());
}

JsonObject QuestLogicDoAchievement::Serialize() {
    JsonObject json = Base::Serialize();
    if (isDone) json.Set("d", true);
    return json;
}

void QuestLogicDoAchievement::Deserialize(const JsonObject& json) {
    Base::Deserialize(json);
    isDone = json.Get("d", false);
}
