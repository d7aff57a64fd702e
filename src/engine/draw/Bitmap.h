#pragma once

#include "engine/draw/Geometry.h"

namespace Engine {

// Pixels in memory, rows from the bottom up.
struct Bitmap {
    Vector2Int size;
    std::vector<Color32> pixels;

    Bitmap() = default;
    explicit Bitmap(Vector2Int size, Color32 fill = {0, 0, 0, 0});
    static bool FitsTexture(Vector2Int size);
    // WebP, PNG or JPEG; nothing for anything else, and for a picture larger than any texture.
    static std::optional<Bitmap> Decode(std::string_view bytes);
    // What the packer made of a picture of that size; nothing when it is damaged.
    static std::optional<Bitmap> Unpack(std::string_view packed, Vector2Int size);
    std::string ToPng() const;

    Color32* Row(int y) { return pixels.data() + size_t(y) * size_t(size.x); }
    const Color32* Row(int y) const { return pixels.data() + size_t(y) * size_t(size.x); }

    void FlipRows();
    void Premultiply();
    // Of half the size; both sides must be even.
    Bitmap Halved() const;
    // Placed in a larger one, whose other pixels repeat the nearest edge.
    Bitmap Extended(Vector2Int newSize, Vector2Int offset) const;
};

// A white picture, of which only the alpha is kept, packed: a letter. Thousands wait to be shown.
class Coverage {
public:
    Coverage() = default;
    Coverage(Vector2Int size, std::span<const uint8_t> alpha);

    Vector2Int Size() const { return size; }
    Bitmap ToBitmap() const;

private:
    Vector2Int size;
    std::string packed;
};

}
