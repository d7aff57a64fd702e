#pragma once

#include "core/language/StringLocale.h"
#include "quests/steps/TutorialStage.h"

// Asks the player whether he wants to be shown something, as often as it is calm, and leaves him free to do anything
// else. It goes on when he agrees: what began by itself took the map from under his finger.
class TutorialConditionInvited : public TutorialCondition {
    OBJECT(TutorialConditionInvited, TutorialCondition)
public:
    static constexpr std::string_view Name = "Conditions/Invited";

    StringLocale Text;  // without one it only waits for the calm: what follows takes nothing from him

    void OnDestroy() override { End(); }

protected:
    void Begin() override;
    void StageUpdate() override;
    void End() override;

private:
    bool IsCalm();
    void Ask();
    void OnAccepted();

    static inline Ref<TutorialConditionInvited> asking;  // one at a time

    bool hasAsked = false;
    float calmSeconds = 0;
};
