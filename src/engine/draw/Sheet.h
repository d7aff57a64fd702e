#pragma once

#include "engine/draw/Bitmap.h"
#include "engine/draw/SheetFormat.h"
#include "engine/draw/Texture.h"

namespace Engine {

struct PictureEntry;

// The one texture of all pictures and letters that have been drawn. To the card, the first pages are one texture, and
// each later one is its own: one that grew would have to be copied, and no frame has time for that. What windows show
// comes late; when they have been closed for a while, their pages' memory serves others, or is given back.
class Sheet : public Texture {
    OBJECT(Sheet, Texture)
public:
    static Sheet& Get();
    static constexpr int PagesOfTown = 5;
    // So many pages will be one texture. It must come before anything is drawn.
    void Reserve(int pageCount);

    // Where it has come to lie, for good; its pixels come when they are first shown. It must be smaller than a page.
    Rect Add(Bitmap bitmap);
    Rect Add(Coverage letter);
    Rect Add(const PictureEntry& entry);

    Vector2Int Size() const override;
    bool HasPages() const override { return true; }
    Texture& PartOf(int page) override;

    // The pages that these triangles need, a bit each. Their pictures are there when these are bound.
    uint64_t Show(const Geometry& geometry, std::span<const uint32_t> indices);
    // Before each frame's Show, with the pages that were on the screen until now: cameras that have nothing new to show
    // go on with them.
    void BeginFrame(uint64_t shown);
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
        bool isIn = false;  // or will be at the next Bind; Page::SetIn changes it
    };
    // What is free of a page.
    class Rooms {
    public:
        explicit Rooms(Vector2Int size) : rooms{RectInt(0, 0, size.x, size.y)} {}
        // The corner of a piece of that size, unless none is free.
        std::optional<Vector2Int> Take(Vector2Int size);

    private:
        std::vector<RectInt> rooms;
    };
    struct Page;
    // A texture of the card.
    struct Part : Texture {
        Part(int pageCount, int pageHeight) : pageCount(pageCount), pageHeight(pageHeight) {}
        void Bind() override;
        float PageStretch() const override { return float(SheetFormat::PageSize) / float(pageHeight); }
        void MoveIn(const Tenant& tenant);
        using Texture::IsStored;

        int pageCount;
        const int pageHeight;
        std::vector<const Page*> pages;
        std::vector<const Tenant*> arriving;
    };
    struct Page {
        explicit Page(int height) : height(height) {}
        void Add(Tenant tenant);
        // Brings in the tenant at that place of the sheet.
        void Call(Vector2 uv);
        void MoveInto(Part& target);
        // All tenants leave their part to others.
        Part* Leave();

        const int height;
        Part* part = nullptr;  // a late page has one only while it is needed
        Rooms rooms{{SheetFormat::PageSize, height}};
        std::deque<Tenant> tenants;  // which never moves their pixels
        int missingCount = 0;        // tenants that aren't in
        double lastSeen = 0;

    private:
        void SetIn(Tenant& tenant, bool isIn);

        std::vector<bool> missing = std::vector<bool>(CellsInRow * CellsInRow);  // the cells of those
    };
    Sheet();
    Rect Settle(Vector2Int size, int padding, Pixels pixels);
    Vector2Int TakeCell(Vector2Int size);
    void AddPage(int roomNeeded);
    Part& FindPart(int height);
    int PiecesToKeep() const;

    std::deque<Page> pages;
    std::vector<Owned<Part>> parts;
    size_t firstPages = 1;
    std::optional<double> lastChange;  // of the memory that they take, unless the free one was adapted to it
};

}
