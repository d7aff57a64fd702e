#pragma once

#include "core/language/StringLocale.h"
#include "quests/steps/TutorialPrefab.h"

class ComponentJobQueueData;
class EntityData;

// Has the running job of an entity target sped up, and a construction site opened that this has finished.
class TutorialPrefabSpeedup : public TutorialPrefab {
    OBJECT(TutorialPrefabSpeedup, TutorialPrefab)
public:
    static constexpr std::string_view Name = "Entities/SpeedUp";

    // At a site that waits to be opened, at the producer, and at the button.
    StringLocale TextNoJobs, TextTap, TextSpeedup;
    // He may touch anything while the producer, or the button, is pointed at.
    bool UnblockOpenPart = false, UnblockSpeedUpPart = false;
    bool OpenTents = true;
    bool InstantComplete = false;  // the job ends by itself
    bool FreeSpeedup = false;      // every speed-up, as long as the step runs
    bool UseSecondarySpeedupButton = false;
    float arrowRotation = 0;
    Vector3 arrowPosition{};  // both of the arrow at the button
    Ref<EntityData> SpeakerObject;

protected:
    void OnBegin() override;
    void OnEnd() override;

private:
    enum class StageType : uint8_t { Select, DoSpeedup, OpenUp };

    EntityBase* JobEntity() const;
    bool IsButtonForJob() const;
    StageType StageWithoutButton() const;
    void SetStage(StageType value);
    void UpdateStage();
    void PointAtEntity(Vector3 offset);
    void PointAtButton();
    void AwaitOpening();
    void OnFinish() { SetStage(StageType::OpenUp); }
    void OnComplete(bool isClearing);
    void TimePriceCalculate(double& price) { price = 0; }
    void RestorePrices();
    void Finish();

    Ref<ComponentJobQueueData> job;
    StageType stage = StageType::Select;
};
