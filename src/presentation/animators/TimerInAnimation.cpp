/*
 * Writes a time to a text once a second, starting from fullTime and going down by one, until the
 * text is gone or the window above is not open.
 */
#include "presentation/animators/TimerInAnimation.h"

#include "core/language/Language.h"
#include "engine/object/Fields.h"
#include "engine/ui/Text.h"
#include "ui/windows/WindowBase.h"

FIELDS(TimerInAnimation, timeText, fullTime)
METHODS(TimerInAnimation, StartTimer)

Routine TimerInAnimation::CountDown() {
    const Ref<WindowBase> window = GetObject().GetComponentAbove<WindowBase>();
    for (float currentTime = fullTime; timeText; --currentTime) {
        timeText->SetText(Language::SecToTime(currentTime));
        // Checked after the text is set, so the starting time appears even when no window is open.
        if (!window || !window->IsOpened()) break;
        co_await Seconds(1);
    }
}
