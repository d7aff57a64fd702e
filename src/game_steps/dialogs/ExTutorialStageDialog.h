#pragma once

#include "ui_widgets/guide/UITutorialInterface.h"

class EntityData;
class TutorialBranch;
class TutorialStage;
struct StringLocale;

namespace ExTutorialStageDialog {

// Appends the line to a branch that makes its own steps; without a text, a step that takes the last line away.
struct Manner {
    bool hideNextButton = false, doNotWait = false;
};
TutorialStage& AddDialog(TutorialBranch& branch, const StringLocale& text, EntityData* speaker,
                         UITutorialInterface::TutorialPosition position, const Manner& manner);

}
