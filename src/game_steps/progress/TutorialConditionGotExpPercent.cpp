/*
 * Completes at once for a player above the level, follows his experience if he is at it, and
 * otherwise waits for the level-up first.
 */
#include "game_steps/progress/TutorialConditionGotExpPercent.h"

#include "economy/experience/PlayerExperience.h"
#include "engine/object/Fields.h"

FIELDS(TutorialConditionGotExpPercent, level, percent)
CONSTANTS(TutorialConditionGotExpPercent, Name)

void TutorialConditionGotExpPercent::Begin() {
    const int reached = Player::Current()->Level();
    if (level < reached) Complete();
    else if (level == reached) Listen<&Self::OnItemsUpdate>(PlayerItems::OnGlobalItemsUpdate);
    else Listen<&Self::OnLevelUp>(Player::OnLevelUp);
}

void TutorialConditionGotExpPercent::OnLevelUp(Player& player) {
    if (!Player::IsCurrent(&player) || player.Level() != level) return;
    // The level-up listener has done its work, and makes room for the one that follows experience.
    StopListening();
    Listen<&Self::OnItemsUpdate>(PlayerItems::OnGlobalItemsUpdate);
}

void TutorialConditionGotExpPercent::OnItemsUpdate(int id, double, SceneObject*) {
    if (id != Item::ExperienceID()) return;
    const int reached = Player::Current()->Level();
    const double held = PlayerItems::Current()->ItemCount(id);
    // What is held is measured against the present level's span: 50 held of 200 makes 25, enough
    // for a percent of 25.
    if (held / PlayerExperience::ExpBetweenLevels(reached, reached + 1) * 100 >= percent) Complete();
}
