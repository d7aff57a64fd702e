/*
 * Leads the player to drag a recipe from a feed window onto a target, and counts a target as done
 * once its queue has a job. The start may first hand over missing ingredients. After that two
 * events drive the step: a job begun in any queue goes to the base's action check, and an update
 * of the window repeats the instructions. These point from the recipe's tile to the targets or,
 * when no tile is found, at the button to another page.
 */
#include "game_steps/guided/TutorialPrefabJobStart.h"

#include "economy/production/ComponentJobQueueData.h"
#include "engine/object/Fields.h"
#include "entities/producers/EntityAnimal.h"
#include "entities/producers/EntityFarm.h"
#include "presentation/behaviours/DynamicTarget.h"
#include "quests/steps/TutorialBase.h"
#include "state/items/ItemData.h"
#include "ui/pointers/FloatingGUI.h"
#include "ui_widgets/guide/UITutorialInterface.h"
#include "windows/recipes/UIFeedBase.h"

FIELDS(TutorialPrefabJobStart, AddLacking, DynamicTargetNextPageButton, positionNextpageButton, rotationNextpageButton)
CONSTANTS(TutorialPrefabJobStart, Name)

void TutorialPrefabJobStart::OnBegin() {
    const uint32_t begun = Phase();
    Base::OnBegin();
    // The base's start may complete the step or move it to another phase, and then nothing may be
    // given or listened to on its behalf.
    if (!IsStillIn(begun) || IsComplete()) return;
    if (AddLacking) GiveLacking();
    Listen<&Self::CheckOnUpdate>(UIFeedBase::OnUpdateInterface);
}

void TutorialPrefabJobStart::GiveLacking() const {
    ItemList needed;
    // The first requiredTargetCount jobs are passed over: of 3 jobs with a count of 1, those at
    // index 1 and 2 add their components. Null jobs and those without a recipe for Item add
    // nothing.
    for (size_t i = size_t(requiredTargetCount); i < jobs.size(); ++i)
        if (const ItemCraftData* recipe = jobs[i] ? jobs[i]->GetRecipe(Item) : nullptr)
            PlayerItems::AddItemsToListWithoutDuplicates(recipe->Components, needed);
    PlayerItems& items = *PlayerItems::Current();
    items.AddItems(items.NotEnought(needed), nullptr, ProcessMethod::NoCheck, DisplayType::Hidden);
}

void TutorialPrefabJobStart::Subscribe() { Listen<&Self::OnProduceBegin>(ComponentJobQueueData::OnGlobalProduceBegin); }

// The guide's panel, which speaks beside the window, is none.
bool TutorialPrefabJobStart::CheckComplete(ComponentJobQueueData& queue) {
    if (!DoNotCloseWindow && !UITutorialInterface::IsMapInSight()) return false;
    // These take nothing more until they are gathered from, which he can't do while he is led.
    const EntityBase* producer = queue.Entity();
    const bool isGatheredFirst =
        dynamic_cast<const EntityFarm*>(producer) || dynamic_cast<const EntityAnimal*>(producer);
    // A farm with a drop and no job passes, while any other kind of producer in that state
    // doesn't.
    return queue.GotJob() || (isGatheredFirst && queue.GotDrop());
}

void TutorialPrefabJobStart::CheckOnUpdate(UIFeedBase& window) {
    // The event isn't bound to one window, so updates of closed or wrongly targeted ones are
    // ignored.
    if (!IsComplete() && window.IsOpened() && IsRightTargeted(window)) RepeatInstructions();
}

void TutorialPrefabJobStart::ShowInterfaceLogic() {
    AddAction([this] { PointAtRecipe(); });
}

void TutorialPrefabJobStart::PointAtRecipe() {
    // Starts from nothing, or the targets, button and pointer of an earlier pass would stay beside
    // the new ones.
    UITargets().clear();
    buttonTarget = nullptr;
    FloatingGUI::Hide(Root());
    if (SceneObject* tile = UIFeedBase::GetItemObject(Item, false)) {
        UITargets().push_back(tile);
        FloatingGUI::HandBegin(Root(), tile, EaseType::EaseInOutBack);
        for (const EntityBase* target : Targets())
            if (target) FloatingGUI::HandAppend(Root(), target, EaseType::EaseInOutCirc, AxisUp * 0.5f);
    } else if (const auto* buttons = DynamicTarget::Find(DynamicTargetNextPageButton); buttons && !buttons->empty()) {
        buttonTarget = buttons->front();
        SceneObject& button = buttonTarget->GetObject();
        UITargets().push_back(&button);
        FloatingGUI::ArrowShow(Root(), &button, positionNextpageButton, rotationNextpageButton);
    }
    // Needed in each case, also when neither tile nor button was found and the list stays empty.
    GameCamera::UpdateRestrictions(TargetsKey());
}
