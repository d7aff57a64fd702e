#pragma once

#include "core/language/StringLocale.h"
#include "ui_widgets/guide/UITutorialInterface.h"

class ComponentJobQueueData;
class EntityData;
class StageController;
class TutorialPrefab;

// What the guided steps share.
namespace Guidance {

// None for no entity.
ComponentJobQueueData* QueueOf(const EntityBase* entity);

// Over the speaker's head, or in the guide's panel, without a button. Nothing happens for a text that isn't assigned.
void Say(TutorialPrefab& step, const StringLocale& text, UITutorialInterface::TutorialPosition position,
         const EntityData* speaker);
// The step's line, its bubbles and its pointer.
void Clear(TutorialPrefab& step);

// Until the run ends, a window that belongs to no guided step, such as a question or the bank, takes touches whatever
// is restricted: it covers what the player is led to.
void KeepOtherWindowsTouchable(StageController& run);
bool IsOtherWindow(const WindowBase& window);
bool IsOtherWindowOpen();

}
