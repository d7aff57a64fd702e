#pragma once

struct SDL_Window;

// What SDL lacks on an X server.
namespace Engine::DisplayServer {

// When the server goes, AppWindow::OnDisplayLost is raised, and then the program ends.
void Outlive();
// Undoes what SDL_DisableScreenSaver has done.
void LetScreenSleep(SDL_Window* window);

}
