#pragma once

#include "core/language/StringLocale.h"
#include "game_steps/guided/SpeedUpStep.h"

class ComponentJobQueueData;
class EntityData;

// Has the running job of an entity target sped up, and a construction site opened that this has finished.
class TutorialPrefabSpeedup : public SpeedUpStep {
    OBJECT(TutorialPrefabSpeedup, SpeedUpStep)
public:
    static constexpr std::string_view Name = "Entities/SpeedUp";

    // At a site that waits to be opened, at the producer, and at the button.
    StringLocale TextNoJobs, TextTap, TextSpeedup;
    // He may touch anything while the producer, or the button, is pointed at.
    bool UnblockOpenPart = false, UnblockSpeedUpPart = false;
    bool OpenTents = true;
    bool UseSecondarySpeedupButton = false;
    Ref<EntityData> SpeakerObject;

protected:
    void OnBegin() override;

private:
    enum class StageType : uint8_t { Select, DoSpeedup, OpenUp };

    EntityBase* JobEntity() const;
    bool IsButtonForJob() const;
    StageType StageWithoutButton() const;
    void SetStage(StageType value);
    void UpdateStage() override;
    void PointAtButton();
    void AwaitOpening();
    void OnFinish() { SetStage(StageType::OpenUp); }
    void OnComplete(bool isClearing);

    Ref<ComponentJobQueueData> job;
    StageType stage = StageType::Select;
};
