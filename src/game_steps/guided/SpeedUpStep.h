#pragma once

#include "quests/steps/TutorialPrefab.h"

class EntityBase;

// The base of steps that lead to a speed-up: to whoever is at work, and then to the button.
class SpeedUpStep : public TutorialPrefab {
    OBJECT(SpeedUpStep, TutorialPrefab)
public:
    bool InstantComplete = false;  // the work ends by itself
    bool FreeSpeedup = false;      // every speed-up, as long as the step runs
    Vector3 arrowPosition{};       // both of the arrow at the button
    float arrowRotation = 0;

protected:
    void OnBegin() override;
    void OnEnd() override;

    // With an arrow over it, and nothing else to touch.
    void PointAtEntity(EntityBase& entity, Vector3 offset, bool zoomsAtOnce = false);
    void Finish();

private:
    virtual void UpdateStage() = 0;
    void MakeFree(double& price) { price = 0; }
    void RestorePrices();
};
