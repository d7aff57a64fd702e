#pragma once

#include "engine/draw/Bitmap.h"
#include "engine/draw/SheetFormat.h"
#include "engine/draw/Texture.h"

namespace Engine {

struct PictureEntry;

// The one texture of all pictures and letters that have been drawn. To the card, the first pages are one texture, and
// each later one is its own: one that grew would have to be copied, and no frame has time for that. What windows show
// comes late. Each such picture has a page of just its size, so that nothing else is kept with it; once nobody sees it
// any more, it goes when others need the memory, or after a while.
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

    // The pictures of these triangles are there when their pages are bound.
    void Show(const Geometry& geometry, std::span<const uint32_t> indices);
    // Once all of a frame is drawn: what nobody asked PartOf for isn't seen.
    void EndFrame();
    // Of late pages, in bytes.
    size_t LateMemory() const;

private:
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
        Part(int pageCount, Vector2Int pageSize) : pageCount(pageCount), pageSize(pageSize) {}
        void Bind() override;
        Vector2 PageStretch() const override { return float(SheetFormat::PageSize) / Vector2(pageSize); }
        void MoveIn(const Tenant& tenant);
        using Texture::IsStored;

        int pageCount;
        const Vector2Int pageSize;
        std::vector<const Page*> pages;
        std::vector<const Tenant*> arriving;
    };
    struct Page {
        explicit Page(Vector2Int size) : size(size) {}
        void Add(Tenant tenant);
        // Brings in the tenant at that place of the sheet.
        void Call(Vector2 uv);
        void MoveInto(Part& target);
        // All tenants leave their part to others.
        Part* Leave();

        const Vector2Int size;
        Part* part = nullptr;  // a late page has one only while it is needed
        Rooms rooms{size};
        std::deque<Tenant> tenants;  // which never moves their pixels
        int missingCount = 0;        // tenants that aren't in
        double lastSeen = 0;

    private:
        void SetIn(Tenant& tenant, bool isIn);

        const Vector2Int cells = size / SheetFormat::Grid;
        std::vector<bool> missing = std::vector<bool>(size_t(cells.x * cells.y));  // the cells of those
    };
    Sheet();
    Rect Settle(Vector2Int size, int padding, Pixels pixels);
    Vector2Int TakeCell(Vector2Int size, bool isLetter);
    void AddPage(Vector2Int lateSize);
    Part& FindPart(Vector2Int size);
    // Of the late pages that have a part and aren't on the screen, the one which nobody has seen for the longest time.
    Page* FindIdle(std::optional<Vector2Int> size = {});

    std::deque<Page> pages;
    std::vector<Owned<Part>> parts;
    size_t firstPages = 1;
    double lastFrame = 0;
    std::optional<double> lastChange;  // of the memory that they take, unless the free one was adapted to it
};

}
