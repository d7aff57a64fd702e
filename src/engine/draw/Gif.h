#pragma once

#include "engine/draw/Texture.h"

// Animated pictures.
namespace Engine::Gif {

// The whole picture as it looks at that moment; smooth, and clamped at its edges.
struct Frame {
    Owned<Texture> texture;
    float delay = 0;  // the seconds for which it stays
};
// Whoever keeps the picture and whoever plays it hold the same list; the textures go with the last of them.
using Frames = std::shared_ptr<std::vector<Frame>>;

inline constexpr size_t MostBytes = 64 << 20;

// Null, and one error, for a file that is cut or damaged, and for one whose frames would take more than MostBytes.
Frames Decode(std::string_view bytes);

}
