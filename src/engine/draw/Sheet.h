#pragma once

#include "engine/draw/PictureEntry.h"
#include "engine/draw/SheetFormat.h"
#include "engine/draw/Texture.h"
#include "engine/system/Strings.h"

namespace Engine {

// The one texture of all pictures and letters that have been drawn. To the card, the first pages are one texture, and
// each later one is its own: one that grew would have to be copied, and no frame has time for that. What windows show
// comes late, and gives its memory back when they have been closed for a while.
class Sheet : public Texture {
    OBJECT(Sheet, Texture)
public:
    static Sheet& Get();
    static constexpr int PagesOfTown = 4;
    // So many pages will be one texture. It must come before anything is drawn.
    void Reserve(int pageCount);

    const PictureEntry* Find(std::string_view name) const;
    // Where it has come to lie, for good; its pixels come when they are first shown. It must be smaller than a page.
    Rect Add(Bitmap bitmap);
    Rect Add(Coverage letter);
    Rect Add(const PictureEntry& entry);

    Vector2Int Size() const override;
    bool HasPages() const override { return true; }
    Texture& PartOf(int page) override;

    // The pages that these triangles need, a bit each. Their pictures are there when these are bound.
    uint64_t Show(const Geometry& geometry, std::span<const uint32_t> indices);
    // Takes the pages that are on the screen, also those of cameras that had nothing new to show.
    void EndFrame(uint64_t shown);
    // Those that take memory.
    int StoredPages() const;

private:
    static constexpr int MostPages = 64;  // more share a bit
    static constexpr int CellsInRow = SheetFormat::PageSize / SheetFormat::Grid;
    using Pixels = std::variant<const PictureEntry*, Bitmap, Coverage>;
    struct Tenant {
        RectInt place;
        int padding;
        Pixels pixels;
        bool isIn = false;  // or will be at the next Bind
    };
    struct Page;
    struct Part : Texture {
        Part(int pageCount, int pageHeight) : pageCount(pageCount), pageHeight(pageHeight) {}
        void Bind() override;
        float PageStretch() const override { return float(SheetFormat::PageSize) / float(pageHeight); }
        void MoveIn(const Tenant& tenant);
        using Texture::FreeStorage, Texture::IsStored;

        int pageCount;
        const int pageHeight;
        std::vector<const Page*> pages;
        std::vector<const Tenant*> arriving;
    };
    struct Page {
        explicit Page(Part* part) : part(part) {}

        Part* const part;
        std::vector<RectInt> rooms{RectInt(0, 0, SheetFormat::PageSize, part->pageHeight)};  // what is free
        std::deque<Tenant> tenants;                                              // which never moves their pixels
        std::vector<bool> missing = std::vector<bool>(CellsInRow * CellsInRow);  // where a tenant isn't in
        int missingCount = 0;
        double lastSeen = 0;
    };
    Sheet();
    Rect Settle(Vector2Int size, int padding, Pixels pixels);
    Vector2Int TakeCell(Vector2Int size);
    static std::optional<Vector2Int> TakeFrom(std::vector<RectInt>& rooms, Vector2Int size);
    void AddPage(int roomNeeded);
    static void Call(Page& page, Vector2 uv);
    static void MarkMissing(Page& page, const Tenant& tenant, bool missing);
    static void Drop(Page& page);

    NameMap<PictureEntry> entries;
    std::deque<Page> pages;
    std::vector<Owned<Part>> parts;
    size_t firstPages = 1;
    std::optional<double> lastArrival;  // of pixels, unless the memory that they took has been made up for
};

}
