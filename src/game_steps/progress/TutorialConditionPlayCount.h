#pragma once

#include "quests/steps/Tutorial.h"
#include "quests/steps/TutorialStage.h"

// Waits until another tutorial has been begun so many times, and doesn't play.
class TutorialConditionPlayCount : public TutorialCondition {
    OBJECT(TutorialConditionPlayCount, TutorialCondition)
public:
    static constexpr std::string_view Name = "Conditions/TutorialPlayCount";

    enum class ConditionType { NotPlayed, Played, ExactValue, MoreThan, LessThan };

    Ref<Tutorial> Target;
    std::string SavegameKey;  // names a target that stands elsewhere in the scene
    ConditionType Type = ConditionType::NotPlayed;
    int16_t Count = 0;

protected:
    void Begin() override;

private:
    Tutorial* FindTarget() const;
    bool Holds(int playCount) const;
    void OnTutorialEnd(Tutorial& tutorial, int playCount);
};
ENUM(TutorialConditionPlayCount::ConditionType, NotPlayed, Played, ExactValue, MoreThan, LessThan)
