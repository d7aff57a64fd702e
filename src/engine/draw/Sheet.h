#pragma once

#include "engine/draw/PictureEntry.h"
#include "engine/draw/SheetFormat.h"
#include "engine/draw/Texture.h"
#include "engine/system/Strings.h"

namespace Engine {

// The one texture of all pictures and letters that have been drawn. It has grown by the pages that these needed; the
// pictures of windows that nobody has opened cost nothing, and those of windows that were closed soon cost nothing again.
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

    // For more pages there is no bit, and no place in the shader.
    static constexpr int MostPages = 64;
    // The pages that these triangles need, a bit each. Their pictures are there at the next Bind, also those that had gone.
    uint64_t Show(const Geometry& geometry, std::span<const uint32_t> indices);
    // After each frame: the pages that are on the screen. What hasn't been there for a while goes, once there is much.
    void Keep(uint64_t shown);
    // Where in the texture each page lies.
    const std::array<float, MostPages>& Layers() const { return layers; }
    int LayerCount() const { return layerCount; }

private:
    using Pixels = std::variant<const PictureEntry*, Bitmap, Coverage>;
    struct Tenant {
        RectInt place;
        int padding;
        Pixels pixels;
        bool isIn = true;  // or will be at the next Bind
    };
    struct Page {
        std::vector<RectInt> rooms{RectInt(0, 0, SheetFormat::PageSize, SheetFormat::PageSize)};  // what is free
        std::deque<Tenant> tenants;  // which never moves their pixels
        int layer = -1;
        std::vector<bool> missing;  // by cells of the grid; empty while nothing is
        double lastSeen = 0;
    };
    Sheet();
    Rect Settle(Vector2Int size, int padding, Pixels pixels);
    Vector2Int TakeCell(Vector2Int size);
    static std::optional<Vector2Int> TakeFrom(std::vector<RectInt>& rooms, Vector2Int size);
    Page& PageOf(const Tenant& tenant) { return pages[size_t(tenant.place.y / SheetFormat::PageSize)]; }
    int FreeLayer() const;
    void MakeLayers();
    void MoveIn(const Tenant& tenant);
    void CallBack(Page& page, Vector2 uv);
    static void Drop(Page& page);
    void Shrink();

    NameMap<PictureEntry> entries;
    std::deque<Page> pages;
    std::vector<Tenant*> arriving;
    std::array<float, MostPages> layers{};
    int layerCount = 0;
};

}
