#pragma once

#include "windows/recipes/UIProduceInterface.h"

namespace Engine {
class Text;
}
class TaskPanel;

// The window of one producer with a queue: a recipe that is dropped anywhere is started there.
class UIFactory : public UIProduceInterface {
    OBJECT(UIFactory, UIProduceInterface)
public:
    using UIProduceInterface::Open;
    // While products wait, it collects them instead.
    bool Open(EntityBase* entity) override;

    Intake GetIntake() const override;
    std::string PromptFor(const DragItemPrefab& tile) const override;

    void OnWake() override;

protected:
    void OnOpen() override;
    void OnClose() override;
    void SetTargets(EntityBase& entity) override;
    void SetUIInfo(FeedUIResult& info) override;
    void AfterInit() override { OnQueueUpdate(); }
    void ShowPanelAndItems() override;
    void HidePanelAndItems() override;
    void OnRecipeDragStart(int) override {}
    void OnRecipeDragEnd(int recipeId, bool isCanceled) override;
    void OnProduceEnqueue(ComponentJobQueueData&, EntityJob&) override { OnQueueUpdate(); }
    void OnProduceEnd(ComponentJobQueueData&, EntityJob&) override { OnQueueUpdate(); }
    void OnQueueUpdate() override;

private:
    EntityProducer* Producer() const;
    void ShowAttention(bool visible);

    Ref<::TaskPanel> TaskPanel;
    Ref<Text> attentionText;  // while products fill the queue
    StringLocale fullPrompt;
    StringLocale sellPrompt;              // is given the coins
    StringLocale feedPrompt, roamPrompt;  // for a moving producer, hungry or at work; both are given its charges
};
