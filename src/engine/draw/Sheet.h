#pragma once

#include "engine/draw/PictureEntry.h"
#include "engine/draw/Texture.h"
#include "engine/system/Strings.h"

namespace Engine {

// The one texture of all pictures and letters. Its first pages are laid out by the packer; a picture's file is
// read when it is first drawn. Behind them grow the pages of what is made while the game runs.
class Sheet : public Texture {
    OBJECT(Sheet, Texture)
public:
    static Sheet& Get();

    const PictureEntry* Find(std::string_view name) const;
    // Its pixels will be there at the next drawing.
    void Request(const PictureEntry& entry);
    // Where it has come to lie, for good. It must be smaller than a page.
    Rect Add(Bitmap bitmap);

    Vector2Int Size() const override;
    void Bind() override;
    bool HasPages() const override { return true; }

private:
    struct Tenant {
        RectInt place;
        int padding;
        std::variant<const PictureEntry*, Bitmap> pixels;
    };
    // A row that is filled from the left with cells of its height.
    struct Shelf {
        int y, used;
    };

    Sheet();
    Vector2Int TakeCell(Vector2Int size);
    static void MoveIn(const Tenant& tenant);

    NameMap<PictureEntry> entries;
    std::vector<Tenant> tenants;
    size_t movedIn = 0;
    std::map<int, Shelf> shelves;  // the open one of each height
    int top = 0;                   // of all that is taken
    int allocatedPages = 0;
};

}
