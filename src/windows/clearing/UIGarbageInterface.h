#pragma once

#include "core/language/StringLocale.h"
#include "windows/clearing/UIToolWindow.h"

class QuestData;
class SwipeCleanTarget;

// The window of garbage and other collectables: their tool, or the multitool, is dragged over them. One whose view
// has a SwipeCleanTarget is rubbed with it instead.
class UIGarbageInterface : public UIToolWindow {
    OBJECT(UIGarbageInterface, UIToolWindow)
public:
    using UIToolWindow::Open;
    bool Open(EntityBase* entity) override;

    std::string PromptFor(const DragItemPrefab& tile) const override;

    // The main target is one to rub.
    bool UseSwapCleane() const;
    // The target at that object, if that tool may clear it in this drag.
    EntityCollectable* CheckGarbage(const SceneObject& object, int itemId) const;
    // Whether it is clean; then its entity is collected.
    bool CheckClean(SwipeCleanTarget* target, int itemId);
    Routine SwapHandlerRoutine(int itemId);

protected:
    void SetTargets(EntityBase& entity) override;
    // From afar the tool would hide what it does.
    bool ZoomsIn() const override;
    void SetUIInfo(FeedUIResult& info) override;

    void OnRecipeDragStart(int recipeId) override;
    bool DragHandle(SceneObject& object, int recipeId) override;
    void OnRecipeDragEnd(int recipeId, bool isCanceled) override;

private:
    void SetRubbingTool(FeedUIResult& info, const EntityCollectable& target);
    void ShowFreeIcon();

    bool IsQuestRequired = false;
    Ref<QuestData> QuestRequired;  // running or complete
    StringLocale OnBlockedMessage;
    std::vector<DatabaseCategory> PossibleTargets;
    Ref<ItemData> multitool;
    StringLocale rubPrompt;
};
