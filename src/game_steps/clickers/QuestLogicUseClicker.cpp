/*
 * Counts clicks on chosen groups of collectables towards a goal, and leads the player to one on
 * request. ClickerManager's OnClicked event drives CountCollect, which advances the progress that
 * GetObjectivesInfo reports.
 */
#include "game_steps/clickers/QuestLogicUseClicker.h"

#include "camera/ExShow.h"
#include "core/collections/ExList.h"
#include "core/language/ExLocalization.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "state/player/Player.h"
#include "tourists/clickers/ClickerManager.h"

FIELDS(QuestLogicUseClicker, ClickerTypes, Count, Icon, ClickerName, ClickerHint)
CONSTANTS(QuestLogicUseClicker, Name, Description)

void QuestLogicUseClicker::StartListening() {
    heard.To<&QuestLogicUseClicker::CountCollect>(ClickerManager::OnClicked);
}

bool QuestLogicUseClicker::CountCollect(ClickerGroup& group, Object*, SceneObject*) {
    // Clicks away from home don't count. The answer is true here as well, so this quest replies
    // alike to every click.
    if (!ExList::Contains(ClickerTypes, group.Index()) || !Player::IsAtHome()) return true;
    Advance();
    return true;
}

std::optional<QuestActions::Objective> QuestLogicUseClicker::GetObjectivesInfo() {
    return QuestActions::Objective(
        this, Language::Get("QuestUseClicker") + ": " + ExLocalization::CapitalLocalize(ClickerName.tag),
        ClickerHint.IsAssigned() ? ClickerHint.Text() : "", Icon.Get(), Progress, Count);
}

void QuestLogicUseClicker::Show() {
    const ClickerManager* manager = ClickerManager::Instance();
    if (!manager || ClickerTypes.empty()) return;
    ClickerManager::Objects objects = manager->GetGroupEntities(ClickerTypes, true);
    // The second lookup, with the flag off, is made only when the first finds nothing.
    if (objects.empty()) objects = manager->GetGroupEntities(ClickerTypes, false);

    if (!objects.empty()) ExShow::ShowObject(OwnerActions(), objects);
    else StartRoutine(ClickerManager::ShowAppearTimer(manager->FindGroup<PrefabGroup>(ClickerTypes.front())));
}
