#pragma once

#include "game_steps/guided/SpeedUpStep.h"

class EntityTamagochi;

// Has the timer of the first pet among the targets sped up: leads to the pet, and then to the button.
class TutorialActionSpeedUpTamagochi : public SpeedUpStep {
    OBJECT(TutorialActionSpeedUpTamagochi, SpeedUpStep)
public:
    static constexpr std::string_view Name = "Behaviour/Tamagochi/SpeedUp";

protected:
    void OnBegin() override;

private:
    enum class StageType : uint8_t { Select, DoSpeedup };

    void SetStage(StageType value);
    void UpdateStage() override;
    void PointAtButton();
    void OnRewardReady(EntityTamagochi& pet);

    Ref<EntityTamagochi> entityTamagochi;
    StageType stage = StageType::Select;
};
