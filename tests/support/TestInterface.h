#pragma once

// The game's interface with only the windows that a test names, for any fixture:
//
//   StartPlayer(TestInterface::With(R"({ "use": "windows/Storage" })"));
//   TestInterface::Settle();
//   GUIManager::OpenWindow<UIStorage>();
//   TestInterface::Settle();
//   TapWidget("Storage/close");
namespace TestInterface {

// Children of a scene: the interface, whose three lists hold these children, and an event system.
std::string With(std::string_view windows, std::string_view hud = "", std::string_view overlay = "");
// The same for a scene that has its event system.
std::string Alone(std::string_view windows, std::string_view hud = "", std::string_view overlay = "");
// A whole scene for StartGame, with the world's camera.
std::string Scene(std::string_view windows, std::string_view hud = "", std::string_view overlay = "");

// Runs until the interface is drawn, and every window has come to rest, open or hidden.
void Settle();
// Whoever wants to touch what his last tap has brought up sees it first: until then the game takes no tap for it.
void LookBeforeTouching(Vector2 point);
// Both run the frames that they take.
void PressBack();
// At the middle of the screen's upper edge, beside any window.
void TapBackground();

// The classes of the open windows, the oldest first.
std::vector<std::string> OpenWindows();

}
