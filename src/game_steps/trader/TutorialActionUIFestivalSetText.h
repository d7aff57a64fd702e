#pragma once

#include "core/language/StringLocale.h"
#include "quests/steps/TutorialStage.h"

namespace Engine {
class Sprite;
}

// Puts words into the mouth of the trader's keeper until his window closes, with a picture or without.
class TutorialActionUIFestivalSetText : public TutorialAction {
    OBJECT(TutorialActionUIFestivalSetText, TutorialAction)
public:
    static constexpr std::string_view Name = "Windows/FestivalSetText";

    StringLocale Text;
    Ref<Sprite> Image;

protected:
    void Begin() override;
};
