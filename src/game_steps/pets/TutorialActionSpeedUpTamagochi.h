#pragma once

#include "quests/steps/TutorialPrefab.h"

class EntityTamagochi;

// Has the timer of the first pet among the targets sped up: leads to the pet, and then to the button.
class TutorialActionSpeedUpTamagochi : public TutorialPrefab {
    OBJECT(TutorialActionSpeedUpTamagochi, TutorialPrefab)
public:
    static constexpr std::string_view Name = "Behaviour/Tamagochi/SpeedUp";

    bool InstantComplete = false;  // it is paid for at once
    bool FreeSpeedup = false;      // every speed-up, as long as the step runs
    Vector3 arrowPosition{};       // both of the arrow at the button
    float arrowRotation = 0;

protected:
    void OnBegin() override;
    void OnEnd() override;

private:
    enum class StageType : uint8_t { Select, DoSpeedup };

    void SetStage(StageType value);
    void UpdateStage();
    void PointAtPet();
    void PointAtButton();
    void OnRewardReady(EntityTamagochi& pet);
    void MakeFree(double& price) { price = 0; }
    void RestorePrices();
    void Finish();

    Ref<EntityTamagochi> entityTamagochi;
    StageType stage = StageType::Select;
};
