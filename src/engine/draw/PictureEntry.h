#pragma once

#include "engine/draw/Bitmap.h"

namespace Engine {

class JsonValue;

// What the packer has noted of one picture of art/.
struct PictureEntry {
    PictureEntry(std::string name, const JsonValue& json);
    // The one of that name, for good; null when there is none.
    static const PictureEntry* Find(std::string_view name);
    // The marker, and an error, when the file is missing or damaged.
    Bitmap ReadPixels() const;

    // Where the packer puts its work.
    static std::filesystem::path Folder();
    // Stands for a picture that can't be shown.
    static Bitmap Marker(Vector2Int size);

    std::string name;
    Vector2Int pixels;
    Vector2 size, pivot;
    Vector4 margins;
    Rect outline;  // the part that isn't clear, from 0 to 1
    Rect ink;      // the same, as far as it shows when drawn
    float pixelsPerUnit;
};

}
