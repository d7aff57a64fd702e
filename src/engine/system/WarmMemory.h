#pragma once

// Memory that is free and has been touched. The system gives each of its pages only when that is first written to, and
// may take 3 ms for a megabyte: too long for the frame in which a window opens and ten megabytes of pictures come.
namespace Engine::WarmMemory {

// Tops the stock up, on another thread. What is freed from then on stays with the program, as a part of it.
// False, and nothing happens, while the last time isn't over.
bool Refill();

}
