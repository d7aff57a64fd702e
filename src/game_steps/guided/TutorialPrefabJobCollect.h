/*
 * A guided step that replaces the completion test, the subscription and the tap arrow of the
 * shared job step, with the arrow's direction and rotation kept as public values.
 */
#pragma once

#include "game_steps/guided/TutorialPrefabJobAction.h"

// Has a finished product collected.
class TutorialPrefabJobCollect : public TutorialPrefabJobAction {
    OBJECT(TutorialPrefabJobCollect, TutorialPrefabJobAction)
public:
    static constexpr std::string_view Name = "Entities/JobCollectDrop";

    Vector3 arrowDirection{0, 1, 0};
    float arrowRotation = 0;

protected:
    bool CheckComplete(ComponentJobQueueData& queue) override;
    bool TakesBasket() const override { return true; }
    void Subscribe() override;
    TutorialStage& ShowTapArrow() override;

private:
    void PointAtProduct();
};
