/*
 * Puts the step's localized text into the first interface target that has a Text component,
 * skipping null ones, and completes at once even when none has it.
 */
#include "game_steps/interface/TutorialActionModifyText.h"

#include "engine/object/Fields.h"
#include "engine/ui/Text.h"

FIELDS(TutorialActionModifyText, Text)
CONSTANTS(TutorialActionModifyText, Name)

std::string TutorialActionModifyText::Autoname() const {
    return Base::Autoname() + (Text.IsAssigned() ? ": " + Text.tag : "");
}

void TutorialActionModifyText::Begin() {
    for (const SceneObject* object : UITargets())
        if (auto* widget = object ? object->GetComponent<Engine::Text>() : nullptr) {
            widget->SetText(Text.Text());
            break;
        }
    Complete();
}
