#pragma once

// What is wired when the game starts, in order. There is no other, hidden start.
namespace Startup {

// The first holds the statistics and the loading screen, which brings in the second.
inline constexpr std::string_view FirstScene = "Loading", GameScene = "Game";

void BeforeFirstScene();
// The game's scene is not there yet.
void AfterFirstScene();

}
