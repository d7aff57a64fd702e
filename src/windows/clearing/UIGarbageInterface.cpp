/*
 * Runs the window in which a tool is dragged over collectables or, if the main target's view has a
 * SwipeCleanTarget, rubbed on it. Opening may depend on a quest; then the targets and the tools on
 * offer are set. A sweep goes through DragHandle and a rub through SwapHandlerRoutine, but both
 * let CheckGarbage decide whether the tool fits and UseTool collect. Entities for which the tool
 * is lacking wait in the start queue, which OnRecipeDragEnd pays for once the drag or rub is over.
 */
#include "windows/clearing/UIGarbageInterface.h"

#include "core/time/Delay.h"
#include "engine/object/Fields.h"
#include "engine/system/Input.h"
#include "entities/collectables/EntityGarbage.h"
#include "entities/collectables/EntityMorphable.h"
#include "entities/collectables/SwipeCleanTarget.h"
#include "quests/lines/QuestData.h"
#include "quests/lines/QuestManager.h"
#include "state/items/ItemData.h"
#include "ui_widgets/messages/SoaringText.h"
#include "ui_widgets/tiles/DragItemPrefab.h"
#include "windows/recipes/RecipeRow.h"

FIELDS(UIGarbageInterface, IsQuestRequired, QuestRequired, OnBlockedMessage, PossibleTargets, multitool, rubPrompt)

bool UIGarbageInterface::Open(EntityBase* entity) {
    const QuestManager* quests = QuestManager::Current();
    // With a quest required, a missing quest manager refuses just as a quest not yet begun does;
    // the player gets the message and the window stays shut.
    if (!IsQuestRequired || (quests && quests->IsPlayingOrComplete(QuestRequired))) return UIToolWindow::Open(entity);
    SoaringText::Show(OnBlockedMessage.Text());
    return false;
}

// What it shows

void UIGarbageInterface::SetTargets(EntityBase& entity) {
    const auto* collectable = dynamic_cast<EntityCollectable*>(&entity);
    // A collectable that needs no tool gets no target list here.
    if (collectable && collectable->ItemRequired()) SetCollectables(entity, PossibleTargets);
}

bool UIGarbageInterface::UseSwapCleane() const { return Target() && Target()->GetViewComponent<SwipeCleanTarget>(); }

bool UIGarbageInterface::ZoomsIn() const {
    return UIToolWindow::ZoomsIn() || (OpenTarget() && OpenTarget()->GetViewComponent<SwipeCleanTarget>());
}

void UIGarbageInterface::SetUIInfo(FeedUIResult& info) {
    // The cast is to a reference and throws for another type, so this must run only while the main
    // target is a collectable.
    const auto& target = dynamic_cast<const EntityCollectable&>(*Target());
    info.AddPlainEntry(Item(target.ItemRequired(), 1));
    info.HideHighLevelItems = false;
    if (target.UseItem() || dynamic_cast<const EntityGarbage*>(&target)) info.AddBonusToRecipes(multitool.Get());
    if (UseSwapCleane() && dynamic_cast<const EntityMorphable*>(&target)) SetRubbingTool(info, target);
}

std::string UIGarbageInterface::PromptFor(const DragItemPrefab& tile) const {
    return UseSwapCleane() ? rubPrompt.Get(ProductOf(tile)) : UIToolWindow::PromptFor(tile);
}

void UIGarbageInterface::SetRubbingTool(FeedUIResult& info, const EntityCollectable& target) {
    const int toolId = Item(target.ItemRequired(), 1).Id();
    // A tool that isn't used up can be dragged without owning one; otherwise at least one must be
    // in stock.
    info.ItemSetActive(toolId, !target.UseItem() || PlayerItems::Current()->ItemCount(toolId) > 0);
    if (target.UseItem()) return;
    info.ItemShowItemCount(toolId, false);
    Delay::Call({this, [this] { ShowFreeIcon(); }});  // once the tile is made
}

void UIGarbageInterface::ShowFreeIcon() {
    // This runs later than the call that asked for it, so the target and the tiles are looked up
    // and tested again.
    const auto* target = dynamic_cast<const EntityMorphable*>(Target());
    const auto tiles = RecipeItems().Tiles();
    if (target && !target->UseItem() && target->FreeItemIcon() && !tiles.empty())
        tiles.front()->SetImage(target->FreeItemIcon());
}

// The drag

EntityCollectable* UIGarbageInterface::CheckGarbage(const SceneObject& object, int itemId) const {
    EntityCollectable* target = TargetAt(object);
    // An entity served earlier in this drag is passed over, so a finger that crosses it twice
    // doesn't use the tool twice.
    if (!target || IsInCollectedItem(*target) || !target->IsCollectable()) return nullptr;
    auto isDragged = [&](const ItemData* tool) { return tool && tool->id == itemId; };
    return isDragged(target->ItemRequired()) || isDragged(multitool) ? target : nullptr;
}

bool UIGarbageInterface::DragHandle(SceneObject& object, int recipeId) {
    EntityCollectable* target = CheckGarbage(object, recipeId);
    if (!target || !IsInTurn(*target)) return false;
    UseTool(*target, recipeId);
    return true;
}

void UIGarbageInterface::OnRecipeDragEnd(int recipeId, bool isCanceled) {
    const ItemData* tool = Item(recipeId, 1).Data();
    // Each waiting entity is charged the dragged tool, whatever it requires itself, so a refusal
    // for one ends the queue for the rest.
    StartQueue().PayTools([tool](EntityBase&) { return tool; }, *this, CollectForced,
                          FeedStartQueue::AfterRefusal::Stop);
    StartQueueClear();
    UIToolWindow::OnRecipeDragEnd(recipeId, isCanceled);
}

// Rubbing. The tile's drag ends before the routine sees the release, which may be the attempt that passes.

void UIGarbageInterface::OnRecipeDragStart(int recipeId) {
    // Rubbing replaces the base's drag start altogether; the routine calls OnRecipeDragEnd itself
    // when it is done.
    if (UseSwapCleane()) StartRoutine(SwapHandlerRoutine(recipeId));
    else UIToolWindow::OnRecipeDragStart(recipeId);
}

Routine UIGarbageInterface::SwapHandlerRoutine(int itemId) {
    // It goes with its view when the collect makes another thing of it.
    const Ref<SwipeCleanTarget> rubbed = Target()->GetViewComponent<SwipeCleanTarget>();
    rubbed->SetIsCleaning(true);
    bool isClean = false;
    // A pass rubs along the finger's way and then tests the result. The loop ends when the view is
    // clean or gone, the finger is up or the window has closed.
    while (rubbed && IsOpened()) {
        for (Vector2 place : FingerWay()) rubbed->Rub(place);
        isClean = CheckClean(rubbed, itemId);
        // Leaving before the wait keeps the pointer's state of this same frame for the test below.
        if (isClean || !Input::PointerHeld()) break;
        co_await NextFrame();
    }
    // A normal release is no longer held but went up in this frame, so it gets past this. A
    // pointer that is neither held nor just released was lost.
    const bool isLost = !Input::PointerHeld() && !Input::PointerWentUp();
    if (isLost) co_return;  // and no attempt
    if (rubbed) rubbed->SetIsCleaning(false);
    // If the loop has found it clean, the tool was used already and isn't tried again. Otherwise
    // the release gives one more attempt, provided the window is still open.
    if (isClean || (IsOpened() && CheckClean(rubbed, itemId))) OnRecipeDragEnd(itemId, false);
}

bool UIGarbageInterface::CheckClean(SwipeCleanTarget* target, int itemId) {
    if (!target || !target->CheckClean()) return false;
    // A multitool that he lacks is asked for, as after a sweep.
    if (EntityCollectable* cleaned = CheckGarbage(target->GetObject(), itemId)) UseTool(*cleaned, itemId);
    // True tells that the view is clean, even if CheckGarbage found nothing on which this tool may
    // be used.
    return true;
}
