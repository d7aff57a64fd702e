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
    Rect Add(Coverage letter);
    Rect Add(const PictureEntry& entry);

    Vector2Int Size() const override;
    void Bind() override;
    bool HasPages() const override { return true; }

private:
    using Pixels = std::variant<const PictureEntry*, Bitmap, Coverage>;
    struct Tenant {
        RectInt place;
        int padding;
        Pixels pixels;
    };
    Sheet();
    Rect Settle(Vector2Int size, int padding, Pixels pixels);
    Vector2Int TakeCell(Vector2Int size);
    static std::optional<Vector2Int> TakeFrom(std::vector<RectInt>& rooms, Vector2Int size);
    static void MoveIn(const Tenant& tenant);

    NameMap<PictureEntry> entries;
    std::deque<Tenant> tenants;  // which never moves their pixels
    size_t movedIn = 0;
    std::vector<std::vector<RectInt>> rooms;  // what is free, by page
    int allocatedPages = 0;
};

}
