#pragma once

#include "quests/steps/TutorialStage.h"

// What is seen of the targets: first each entity's view, then the interface targets. What isn't there is left out.
UITargetList TargetObjects(TutorialStage& step);
