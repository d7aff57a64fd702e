#pragma once

// What is wired when the game starts, in order. There is no other, hidden start.
namespace Startup {

inline constexpr std::string_view FirstScene = "Game";

void BeforeFirstScene();
void AfterFirstScene();

}
