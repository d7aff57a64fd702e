#pragma once

#include "support/GameTest.h"
#include "support/TestInterface.h"
#include "ui/windows/GUIManager.h"

// Writes down what happens to it.
class NotingWindow : public WindowBase {
    OBJECT(NotingWindow, WindowBase)
public:
    static inline std::vector<std::string> notes;
    bool refusesOpen = false, refusesClose = false;
    bool opensOnWake = false, closesOnOpen = false, failsToInitialize = false;

    void OnWake() override;

protected:
    void Initialize() override;
    bool TryOpen() override { return !refusesOpen; }
    bool TryClose() override { return !refusesClose; }
    void OnOpen() override;
    void OnClose() override { Note("OnClose"); }
    void OnAfterClose() override { Note("OnAfterClose"); }
    void OnAnimatorFinish() override { Note("OnAnimatorFinish"); }

private:
    void Note(std::string_view what) const;
    void NoteOpened() { Note("opened"); }
    void NoteClosed() { Note("closed"); }
};

class LowWindow : public NotingWindow {
    OBJECT(LowWindow, NotingWindow)
};
class MiddleWindow : public NotingWindow {
    OBJECT(MiddleWindow, NotingWindow)
};
class HighWindow : public MiddleWindow {
    OBJECT(HighWindow, MiddleWindow)
};

// Three windows that lie as their names say: the low one is a sheet, and the high one has no animation.
class WindowsTest : public GameTest {
protected:
    void Start();

    Ref<NotingWindow> low, middle, high;
};
