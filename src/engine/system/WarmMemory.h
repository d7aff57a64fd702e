#pragma once

// Memory that is free and has been touched. The system gives each of its pages only when that is first written to, and
// may take 3 ms for a megabyte: too long for the frame in which a window opens and ten megabytes of pictures come.
namespace Engine::WarmMemory {

// Each as large as several pictures of windows: they fit into the gaps that others have left. A stock in one piece
// would need new memory beside all such gaps, and the program would grow with every window.
constexpr int PieceSize = 1280 << 10, MostPieces = 12;

// Gets so many pieces ready, and gives the system back what other pieces are free, on another thread.
// False, and nothing happens, while the last time isn't over.
bool Keep(int pieceCount);

}
