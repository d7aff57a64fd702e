#pragma once

#include "core/data/DatabaseCategory.h"
#include "windows/recipes/UIFeedBase.h"

class EntityProducer;

// The window of fields and their like. By the state of the tapped one it offers recipes, or the basket, or only asks
// for the progress window. A drag serves all of that category that it passes; then the window moves on to the next.
class UIProduceInterface : public UIFeedBase {
    OBJECT(UIProduceInterface, UIFeedBase)
public:
    enum class Mode : int32_t { Timer, Collect, BeginJob };
    using Condition = bool (*)(const EntityBase&);

    void SetActiveVIPElements(bool active);
    // Makes the nearest target that meets the condition the main one, and shows it. False when there is none.
    bool ShowNext(Condition condition);
    // Both only near the point that the player looks at.
    static bool FindNearestJobless(const EntityBase& entity);
    static bool FindNearestDropless(const EntityBase& entity);

    std::string PromptFor(const DragItemPrefab& tile) const override;

protected:
    void OnClose() override;
    void SetTargets(EntityBase& entity) override;
    void SetUIInfo(FeedUIResult& info) override;
    void ShowPanelAndItems() override;
    void HidePanelAndItems() override;
    bool DragHandle(SceneObject& object, int recipeId) override;
    void OnRecipeDragStart(int recipeId) override;
    void OnRecipeDragEnd(int recipeId, bool isCanceled) override;
    // "Missing: butter, egg"; empty when the main target could start it.
    std::string LackFor(const ItemCraftData& recipe) const;

private:
    Entities Peers(const EntityProducer& producer) const;
    bool IsAwaited(const EntityProducer& producer) const;
    bool Serve(EntityProducer& producer, int recipeId);
    bool Start(EntityProducer& producer, int recipeId);
    bool Collect(EntityProducer& producer);
    void PointAtMarkedField() const;

    // Whose working producers share the progress window.
    std::vector<DatabaseCategory> massSelectCategories;
    Ref<SceneObject> vipBadge, vipIndicator;  // with the recipes
    StringLocale sowPrompt, harvestPrompt;    // of fields; the first is given the crop
    StringLocale lackPrompt;                  // is given the goods

    Mode mode = Mode::BeginJob;
    Entities passed;  // by the finger, on its way to the marked field
};
