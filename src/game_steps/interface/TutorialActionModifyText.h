#pragma once

#include "core/language/StringLocale.h"
#include "quests/steps/TutorialStage.h"

// Changes the text of the first interface target that is one.
class TutorialActionModifyText : public TutorialAction {
    OBJECT(TutorialActionModifyText, TutorialAction)
public:
    static constexpr std::string_view Name = "UI/ModifyText";

    StringLocale Text;

    std::string Autoname() const override;

protected:
    void Begin() override;
};
