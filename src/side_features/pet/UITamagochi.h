#pragma once

#include "core/language/StringLocale.h"
#include "engine/object/Listening.h"
#include "side_features/pet/MetricSettings.h"
#include "windows/recipes/UIFeedBase.h"

namespace Engine {
class Text;
}
class EntityTamagochi;
class GUIList;

// A tap on a pet opens this: an indicator for each need and, for the chosen one, the foods to drag out, or the tool
// with which the player strokes the pet on the map. While the pet's timer runs the progress window opens instead, and
// afterwards the tap takes the reward.
class UITamagochi : public UIFeedBase {
    OBJECT(UITamagochi, UIFeedBase)
public:
    // A need that the window shows has changed, or may have.
    static inline Event<MetricSettings&> OnMetricStateChanged;

    using UIFeedBase::Open;
    // Whether the pet can be cared for now.
    bool Open(EntityBase* entity) override;
    void SelectMetric(const MetricSettings& metric);
    // The chosen one; none without a pet.
    MetricSettings* SelectedMetric() const;
    void UpdateUI() override;

protected:
    void OnClose() override;
    void SetTargets(EntityBase& entity) override;
    void SetUIInfo(FeedUIResult& info) override;

    void OnRecipeDragStart(int recipeId) override;
    void OnRecipeDragEnd(int recipeId, bool isCanceled) override;

private:
    void ShowProgress(EntityTamagochi& pet) const;
    void ShowMetrics();
    void ListMetrics();
    void OnTimerStarted(EntityTamagochi& pet);
    void OnPetChanged(EntityTamagochi& pet, MetricSettings& metric);
    void TellIfEnough(const MetricSettings& metric, int food) const;
    Routine Caress();

    Ref<SceneObject> metricsPanel;
    Ref<GUIList> metricsList;        // of MetricIndikatorViewControllers
    std::vector<Ref<Sprite>> icons;  // of the needs, in the pet's order
    Ref<Sprite> swipeTool;
    Ref<Text> TamagochiName;
    bool useCustomProgressTag = false;
    StringLocale PresentGenerationTitle = "present_gen";

    Ref<EntityTamagochi> targetTamagochi;
    int activeMetric = -1;  // kept from one opening to the next
    Listening heard{this};
};

namespace UITamagochiController {

void SelectActiveMetric(const MetricSettings& metric);
// Whether the pet has eaten one. One that the player lacks he may buy, and then it is eaten too.
bool AddItem(EntityTamagochi& pet, int itemId);

}
