/*
 * Replaces the interface targets with the one recipe tile that the window finds for Data. Without
 * a tile the list stays empty, a warning is logged, and the step completes all the same.
 */
#include "game_steps/economy/TutorialActionSelectReceipe.h"

#include "camera/GameCamera.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "state/items/ItemData.h"
#include "windows/recipes/UIFeedBase.h"

FIELDS(TutorialActionSelectReceipe, Data)
CONSTANTS(TutorialActionSelectReceipe, Name)

void TutorialActionSelectReceipe::Begin() {
    UITargets().clear();
    if (SceneObject* tile = UIFeedBase::GetItemObject(Data, true)) UITargets().push_back(tile);
    else Log::Warning(Format("No recepie for item {0} found! Abort!", Data ? Data->Name() : "None"), this);
    // Only now, when the list is final, can the restrictions follow it.
    GameCamera::UpdateRestrictions(TargetsKey());
    Complete();
}
