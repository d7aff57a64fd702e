/*
 * Gives the window tests three sample windows that write their callbacks into one shared static
 * list. Start() builds them in a scene, finds them by type and empties the list, so that a test
 * reads what it caused itself.
 */
#include "ui/WindowSamples.h"

#include "engine/object/Fields.h"

FIELDS(NotingWindow, opensOnWake, failsToInitialize)
FIELDS(LowWindow)
FIELDS(MiddleWindow)
FIELDS(HighWindow)

void NotingWindow::Note(std::string_view what) const { notes.push_back(Format("{0} {1}", GetObject().Name(), what)); }

// A window told to fail throws before the base class is set up, and leaves no note.
void NotingWindow::Initialize() {
    if (failsToInitialize) throw std::runtime_error("Broken window");
    WindowBase::Initialize();
    Note("Initialize");
}

void NotingWindow::OnWake() {
    Note("OnWake");
    // Both handlers must be there before the window opens itself, or its "opened" would go
    // unnoted.
    OnThisOpened.Add<&NotingWindow::NoteOpened>(this);
    OnThisClosed.Add<&NotingWindow::NoteClosed>(this);
    if (opensOnWake) Open();
}

void NotingWindow::OnOpen() {
    Note("OnOpen");
    if (closesOnOpen) Close();
}

void WindowsTest::Start() {
    StartGame(TestInterface::Scene(R"(
        { "name": "low", "use": "widgets/Sheet", "parts": [{ "is": "LowWindow", "settings": "Normal" }] },
        { "name": "middle", "use": "widgets/Window", "parts": [{ "is": "MiddleWindow", "remainingUIParts": ["Bubbles"] }] },
        { "name": "high", "frame": { "size": 100 }, "parts": ["HighWindow"] })"));
    TestInterface::Settle();
    low = GUIManager::GetWindow<LowWindow>();
    middle = GUIManager::GetWindow<MiddleWindow>();
    high = GUIManager::GetWindow<HighWindow>();
    NotingWindow::notes.clear();
}
