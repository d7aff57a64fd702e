#pragma once

#include "game_steps/guided/TutorialPrefabJobAction.h"

class DynamicTarget;
class EntityJob;
class UIFeedBase;

// Has a recipe dragged out of the producer's window onto it.
class TutorialPrefabJobStart : public TutorialPrefabJobAction {
    OBJECT(TutorialPrefabJobStart, TutorialPrefabJobAction)
public:
    static constexpr std::string_view Name = "Entities/JobStart";

    bool AddLacking = false;  // gives what he lacks for it, without a word
    // The button towards a recipe on another page.
    std::string DynamicTargetNextPageButton;
    Vector3 positionNextpageButton{1, -1, 0};
    float rotationNextpageButton = -135;

protected:
    bool CheckComplete(ComponentJobQueueData& queue) override;
    void Subscribe() override;
    void ShowInterfaceLogic() override;
    void OnBegin() override;

private:
    void GiveLacking() const;
    void OnProduceBegin(ComponentJobQueueData& queue, EntityJob&) { OnAction(queue); }
    void CheckOnUpdate(UIFeedBase& window);
    void PointAtRecipe();

    Ref<DynamicTarget> buttonTarget;
};
