/*
 * Adds up, frame by frame, how long the world-space target of the script's pointer has been off
 * the screen, and completes the step once that unbroken time reaches Seconds.
 */
#include "game_steps/pointers/TutorialConditionOutOfSight.h"

#include "camera/GameCamera.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "quests/steps/TutorialBase.h"
#include "ui/pointers/FloatingElement.h"
#include "ui/pointers/FloatingGUI.h"

FIELDS(TutorialConditionOutOfSight, Seconds)
CONSTANTS(TutorialConditionOutOfSight, Name)

void TutorialConditionOutOfSight::Begin() {
    unseen = 0;
    EnableUpdate();
}

bool TutorialConditionOutOfSight::IsOutOfSight() {
    const FloatingElement* pointer = FloatingGUI::Get(Root());
    // With no pointer, no target or no camera the answer is false, which also sets the count back
    // to 0.
    const SceneObject* shown = pointer && pointer->Space() == CoordSpace::WorldSpace ? pointer->Target() : nullptr;
    const GameCamera* camera = GameCamera::Instance();
    // At the very edge only its foot is left, or the display covers it.
    constexpr Vector2 edge(0.03f, 0.08f);
    return shown && camera && !camera->IsShowing() && !GameCamera::IsInSight(shown->Position(), edge);
}

void TutorialConditionOutOfSight::StageUpdate() {
    // A single frame in sight discards the count: with Seconds at 4, a glimpse after 3.9 unseen
    // seconds starts it again from 0.
    unseen = IsOutOfSight() ? unseen + Clock::Delta() : 0;
    if (unseen >= Seconds) Complete();
}
