#include "engine/draw/Sheet.h"

#include "engine/draw/PictureEntry.h"
#include "engine/object/Assets.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/WarmMemory.h"

namespace Engine {

using namespace SheetFormat;

FIELDS(Sheet)

// Letters are many, and their edges are clear anyway.
static constexpr int addedPadding = 2;

static Bitmap BitmapOf(const PictureEntry* entry) { return entry->ReadPixels(); }
static Bitmap BitmapOf(const Bitmap& bitmap) { return bitmap; }
static Bitmap BitmapOf(const Coverage& letter) { return letter.ToBitmap(); }

Sheet& Sheet::Get() {
    static Ref<Sheet> sheet;
    if (!sheet) sheet = &Assets::Keep(Owned<Sheet>(new Sheet));
    return *sheet;
}

Sheet::Sheet() { SetName("Sheet"); }

Rect Sheet::Add(const PictureEntry& entry) { return Settle(entry.pixels, Padding, &entry); }

Rect Sheet::Add(Bitmap bitmap) {
    const Vector2Int size = bitmap.size;
    return Settle(size, addedPadding, std::move(bitmap));
}

Rect Sheet::Add(Coverage letter) {
    const Vector2Int size = letter.Size();
    return Settle(size, addedPadding, std::move(letter));
}

Rect Sheet::Settle(Vector2Int size, int padding, Pixels pixels) {
    Vector2Int corner = TakeCell({CellSide(size.x, padding), CellSide(size.y, padding)}) + padding;
    pages[size_t(corner.y / PageSize)].Add({RectInt::Between(corner, corner + size), padding, std::move(pixels)});
    return Rect::Between(corner, corner + size);
}

Vector2Int Sheet::TakeCell(Vector2Int size) {
    for (size_t page = 0;; ++page) {
        if (page == pages.size()) AddPage(size.y);
        if (auto corner = pages[page].rooms.Take(size)) return *corner + Vector2Int(0, int(page) * PageSize);
    }
}

// From the room that it fills best in one direction. The rest is cut so that the larger piece stays whole.
std::optional<Vector2Int> Sheet::Rooms::Take(Vector2Int size) {
    RectInt* best = nullptr;
    int leastWaste = INT_MAX;
    for (RectInt& room : rooms) {
        const int waste = std::min(room.width - size.x, room.height - size.y);
        if (waste >= 0 && waste < leastWaste) best = &room, leastWaste = waste;
    }
    if (!best) return {};
    const RectInt room = std::exchange(*best, rooms.back());
    rooms.pop_back();
    const bool cutAcross = room.width - size.x < room.height - size.y;
    const RectInt beside(room.x + size.x, room.y, room.width - size.x, cutAcross ? size.y : room.height),
        above(room.x, room.y + size.y, cutAcross ? room.width : size.x, room.height - size.y);
    for (const RectInt& rest : {beside, above})
        if (rest.width > 0 && rest.height > 0) rooms.push_back(rest);
    return Vector2Int(room.x, room.y);
}

Vector2Int Sheet::Size() const { return Vector2Int(PageSize); }

void Sheet::Reserve(int pageCount) {
    if (pages.size() > firstPages || (!parts.empty() && parts[0]->IsStored())) return;
    firstPages = size_t(std::max(pageCount, 1));
    if (!parts.empty()) parts[0]->pageCount = int(firstPages);
}

void Sheet::AddPage(int roomNeeded) {
    // The less memory a page takes, the sooner it is there.
    constexpr int leastHeight = 512;
    if (pages.empty()) parts.push_back(Make<Part>(int(firstPages), PageSize));
    if (pages.size() < firstPages) pages.emplace_back(PageSize).MoveInto(*parts[0]);
    else pages.emplace_back(std::max(int(std::bit_ceil(unsigned(roomNeeded))), leastHeight));
}

// That of the page which nobody has seen for the longest time, or else a new one. Memory that is freed and taken anew
// all the time ends up in pieces, between which the system gets none of it back. Who soon opens a window again finds its
// pictures as they were, unless many windows have gone by.
Sheet::Part& Sheet::FindPart(int height) {
    constexpr size_t many = 9;
    const double patience = parts.size() < many ? 2 : 0;
    Page* idle = nullptr;
    for (Page& page : pages | std::views::drop(firstPages))
        if (page.part && page.height == height && Clock::Now() - page.lastSeen > patience)
            if (!idle || page.lastSeen < idle->lastSeen) idle = &page;
    return idle ? *idle->Leave() : *parts.emplace_back(Make<Part>(1, height));
}

Texture& Sheet::PartOf(int page) { return *pages[std::min(size_t(page), pages.size() - 1)].part; }

void Sheet::Part::Bind() {
    if (!BindStorage()) {
        Allocate({PageSize, pageHeight}, pageCount, Levels);
        arriving.clear();
        for (const Page* page : pages)
            for (const Tenant& tenant : page->tenants)
                if (tenant.isIn) arriving.push_back(&tenant);
    }
    if (arriving.empty()) return;
    for (const Tenant* tenant : arriving) MoveIn(*tenant);
    arriving.clear();
    Get().lastChange = Clock::Now();
}

void Sheet::Part::MoveIn(const Tenant& tenant) {
    auto& [place, padding, pixels, isIn] = tenant;
    Bitmap cell = std::visit([](const auto& held) { return BitmapOf(held); }, pixels);
    cell.Premultiply();
    cell = cell.Extended({CellSide(place.width, padding), CellSide(place.height, padding)}, Vector2Int(padding));

    const int page = pageCount > 1 ? place.y / PageSize : 0;
    const Vector2Int corner(place.x - padding, place.y % PageSize - padding);
    for (int level = 0; level < Levels; ++level) {
        if (level > 0) cell = cell.Halved();
        Upload(cell, corner >> level, page, level);
    }
}

uint64_t Sheet::Show(const Geometry& geometry, std::span<const uint32_t> indices) {
    uint64_t shown = 0;
    const double now = Clock::Now();
    for (size_t i = 0; i + 2 < indices.size(); i += 3) {
        const Vector2 uv = geometry.vertices[indices[i]].uv;
        const size_t number = std::min(size_t(uv.y), pages.size() - 1);
        shown |= uint64_t(1) << number % MostPages;
        Page& page = pages[number];
        page.lastSeen = now;
        if (!page.part) page.MoveInto(FindPart(page.height));
        if (page.missingCount > 0)
            page.Call((uv + geometry.vertices[indices[i + 1]].uv + geometry.vertices[indices[i + 2]].uv) / 3.f);
    }
    return shown;
}

void Sheet::Page::Add(Tenant tenant) { SetIn(tenants.emplace_back(std::move(tenant)), false); }

void Sheet::Page::Call(Vector2 uv) {
    const Vector2Int point(uv * float(PageSize)), cell(point.x / Grid, point.y % PageSize / Grid);
    if (cell.x < 0 || cell.x >= CellsInRow || cell.y < 0 || !missing[size_t(cell.y * CellsInRow + cell.x)]) return;
    for (Tenant& tenant : tenants) {
        const RectInt& place = tenant.place;
        if (tenant.isIn || point.x < place.x || point.y < place.y || point.x > place.x + place.width ||
            point.y > place.y + place.height)
            continue;
        SetIn(tenant, true);
        part->arriving.push_back(&tenant);
    }
}

void Sheet::Page::SetIn(Tenant& tenant, bool isIn) {
    tenant.isIn = isIn;
    missingCount += isIn ? -1 : 1;
    const Vector2Int corner = Vector2Int(tenant.place.x, tenant.place.y % PageSize) - tenant.padding;
    const Vector2Int from = corner / Grid, size = Vector2Int(CellSide(tenant.place.width, tenant.padding),
                                                             CellSide(tenant.place.height, tenant.padding)) /
                                                  Grid;
    for (int y = from.y; y < from.y + size.y; ++y)
        std::fill_n(missing.begin() + y * CellsInRow + from.x, size.x, !isIn);
}

void Sheet::BeginFrame(uint64_t shown) {
    constexpr double patience = 120, calm = 0.25;
    const double now = Clock::Now();
    if (lastChange && now - *lastChange >= calm && WarmMemory::Keep(PiecesToKeep())) lastChange.reset();
    for (size_t i = 0; i < pages.size(); ++i) {
        Page& page = pages[i];
        if (shown >> i % MostPages & 1) page.lastSeen = now;
        else if (i >= firstPages && page.part && now - page.lastSeen >= patience) {
            std::erase(parts, page.Leave());
            lastChange = now;
        }
    }
}

// A window takes the memory of those before it, too: the more that is, the less has to be ready besides. Something has
// to be, for pictures on their way.
int Sheet::PiecesToKeep() const {
    constexpr int enough = 12, least = 2;
    return Clamp(enough - int(parts.size()), least, WarmMemory::MostPieces);
}

void Sheet::Page::MoveInto(Part& target) {
    part = &target;
    part->pages.push_back(this);
}

Sheet::Part* Sheet::Page::Leave() {
    for (Tenant& tenant : tenants)
        if (tenant.isIn) SetIn(tenant, false);
    part->pages.clear();
    part->arriving.clear();
    return std::exchange(part, nullptr);
}

int Sheet::StoredPages() const {
    int count = 0;
    for (const Part* part : parts) count += part->IsStored() ? part->pageCount : 0;
    return count;
}

}
