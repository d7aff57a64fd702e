/*
 * Marks the owning tutorial weak when it begins and lifts that when this step is reached.
 */
#include "game_steps/control/TutorialActionConditionsEnd.h"

#include "engine/object/Fields.h"
#include "quests/steps/Tutorial.h"
#include "quests/steps/Tutorials.h"

FIELDS(TutorialActionConditionsEnd)
CONSTANTS(TutorialActionConditionsEnd, Name)

void TutorialActionConditionsEnd::OnEnable() { Tutorials::OnBegin.AddOnce<&Self::OnTutorialBegin>(this); }
void TutorialActionConditionsEnd::OnDisable() { Tutorials::OnBegin.Remove<&Self::OnTutorialBegin>(this); }

void TutorialActionConditionsEnd::OnTutorialBegin(Tutorial& tutorial, int) {
    // OnBegin reports other tutorials too, so only the direct owner may be changed.
    if (Owner() == &tutorial) tutorial.SetIsWeak(true);
}

void TutorialActionConditionsEnd::Begin() {
    // The cast gives null when the owner isn't a tutorial.
    if (auto* tutorial = dynamic_cast<Tutorial*>(Owner())) tutorial->SetIsWeak(false);
    Complete();
}
