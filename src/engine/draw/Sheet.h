#pragma once

#include "engine/draw/PictureEntry.h"
#include "engine/draw/Texture.h"
#include "engine/system/Strings.h"

namespace Engine {

// The one texture of all pictures and letters that have been drawn. It has grown by the pages that these needed; the
// pictures of windows that nobody has opened cost nothing.
class Sheet : public Texture {
    OBJECT(Sheet, Texture)
public:
    static Sheet& Get();

    const PictureEntry* Find(std::string_view name) const;
    // Where it has come to lie, for good; its pixels will be there at the next drawing. It must be smaller than a page.
    Rect Add(Bitmap bitmap);
    Rect Add(const PictureEntry& entry);

    Vector2Int Size() const override;
    void Bind() override;
    bool HasPages() const override { return true; }

private:
    using Pixels = std::variant<const PictureEntry*, Bitmap>;
    struct Tenant {
        RectInt place;
        int padding;
        Pixels pixels;
    };
    // A row that is filled from the left with cells of about its height.
    struct Shelf {
        int y, height, used;
    };

    Sheet();
    Rect Settle(Vector2Int size, int padding, Pixels pixels);
    Vector2Int TakeCell(Vector2Int size);
    static void MoveIn(const Tenant& tenant);

    NameMap<PictureEntry> entries;
    std::vector<Tenant> tenants;
    size_t movedIn = 0;
    std::vector<Shelf> shelves;  // with room
    int top = 0;                 // of all that is taken
    int allocatedPages = 0;
};

}
