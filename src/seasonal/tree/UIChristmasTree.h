#pragma once

#include "engine/object/Listening.h"
#include "windows/recipes/UIFeedBase.h"

namespace Engine {
class Button;
}
class ComponentUpgradesData;
class EntityChristmasTree;
class ModeSwitcher;
class TaskPanel;

// The tree's window: a decoration that is dragged out of it is hung, and the next place comes with the next level.
class UIChristmasTree : public UIFeedBase {
    OBJECT(UIChristmasTree, UIFeedBase)
public:
    Intake GetIntake() const override;
    std::string PromptFor(const DragItemPrefab& tile) const override;

protected:
    void OnOpen() override;
    void OnClose() override;
    void SetTargets(EntityBase& entity) override;
    void SetUIInfo(FeedUIResult& info) override;
    void AfterInit() override;

    // Nothing in the world reacts to a decoration.
    void OnRecipeDragStart(int recipeId) override { draggedItem = recipeId; }
    bool DragHandle(SceneObject&, int) override { return false; }
    void OnRecipeDragEnd(int recipeId, bool isCanceled) override;

    void OnProduceEnqueue(ComponentJobQueueData&, EntityJob&) override { OnQueueUpdate(); }
    void OnProduceEnd(ComponentJobQueueData&, EntityJob&) override { OnQueueUpdate(); }
    void OnQueueUpdate() override;

private:
    EntityChristmasTree* Tree() const;
    void OnLevelTaken(ComponentUpgradesData& upgrades, int);
    bool IsVideoOffered() const;
    void ShowVideoOffer();
    void ShowVideo();

    Ref<::TaskPanel> TaskPanel;
    Ref<Button> videoButton;
    std::string presendAdTag;
    Ref<ModeSwitcher> modeSwitcher;
    StringLocale fullPrompt;

    std::vector<Owned<ItemCraftData>> recipes;  // what the tiles show
    int draggedItem = Item::NoKind;
    float lastZoom = -1;
    Listening heard{this};
};
