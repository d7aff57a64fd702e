#pragma once

#include "core/language/StringLocale.h"
#include "ui_widgets/guide/UITutorialInterface.h"

class ComponentJobQueueData;
class EntityData;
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

// Until the step ends, a window that belongs to no guided step, such as a question or the bank, takes touches whatever
// is restricted: it covers what the player is led to. It ends the step's pointer, and may take the step's line with it,
// so the step is told in the frame after the last one has closed.
void GiveWayToOtherWindows(TutorialPrefab& step, Callback<> onGone);
bool IsOtherWindow(const WindowBase& window);
bool IsOtherWindowOpen();

}
