/*
 * Packs pictures and letters into pages and sends their pixels to the card late. Settle finds a
 * free cell and leaves the pixels with its page as a tenant. Show, given the triangles to be
 * drawn, finds a part for a late page and queues the tenants that are hit; Part::Bind then uploads
 * the queue. PartOf needs Show before it, since a late page may have no part yet. EndFrame takes
 * parts from pages unseen for a while, but page and tenants stay, so rectangles handed out remain
 * true.
 */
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

// The y of a place counts on through the pages: 2550 is row 510 of page 1. The cell includes the
// padding, the rectangle given back doesn't: a bitmap of 20 by 20 with padding 2 takes a cell of
// 24 by 24, and at a page's origin it lies from 2 to 22.
Rect Sheet::Settle(Vector2Int size, int padding, Pixels pixels) {
    const bool isLetter = !std::holds_alternative<const PictureEntry*>(pixels);
    Vector2Int corner = TakeCell({CellSide(size.x, padding), CellSide(size.y, padding)}, isLetter) + padding;
    pages[size_t(corner.y / PageSize)].Add({RectInt::Between(corner, corner + size), padding, std::move(pixels)});
    return Rect::Between(corner, corner + size);
}

Vector2Int Sheet::TakeCell(Vector2Int size, bool isLetter) {
    // Letters are small, and the same ones are seen nearly always.
    constexpr Vector2Int lettersTogether(1000, 504);
    // Pictures pass over the late pages that exist, while letters may fill them up. A page made
    // here is tried at once, for either kind.
    for (size_t page = 0;; ++page) {
        if (page == pages.size()) AddPage(isLetter ? glm::max(size, lettersTogether) : size);
        else if (page >= firstPages && !isLetter) continue;
        if (auto corner = pages[page].rooms.Take(size)) return *corner + Vector2Int(0, int(page) * PageSize);
    }
}

// From the room that it fills best in one direction. The rest is cut so that the larger piece stays whole.
std::optional<Vector2Int> Sheet::Rooms::Take(Vector2Int size) {
    RectInt* best = nullptr;
    int leastWaste = INT_MAX;
    for (RectInt& room : rooms) {
        // Negative when the room is too small in either direction.
        const int waste = std::min(room.width - size.x, room.height - size.y);
        if (waste >= 0 && waste < leastWaste) best = &room, leastWaste = waste;
    }
    if (!best) return {};
    // The last room takes the place of the used one. This must come before the push_back below,
    // which may move the rooms and leave best dangling.
    const RectInt room = std::exchange(*best, rooms.back());
    rooms.pop_back();
    // A cell of 24 by 80 in an empty page leaves 2016 beside it and 1960 above. So the piece
    // beside keeps the full height of 2040, and the one above is just 24 wide.
    const bool cutAcross = room.width - size.x < room.height - size.y;
    const RectInt beside(room.x + size.x, room.y, room.width - size.x, cutAcross ? size.y : room.height),
        above(room.x, room.y + size.y, cutAcross ? room.width : size.x, room.height - size.y);
    for (const RectInt& rest : {beside, above})
        if (rest.width > 0 && rest.height > 0) rooms.push_back(rest);
    return Vector2Int(room.x, room.y);
}

Vector2Int Sheet::Size() const { return Vector2Int(PageSize); }

void Sheet::Reserve(int pageCount) {
    // Once a late page exists, or the card holds the first part, the number of first pages can't
    // change any more.
    if (pages.size() > firstPages || (!parts.empty() && parts[0]->IsStored())) return;
    firstPages = size_t(std::max(pageCount, 1));
    if (!parts.empty()) parts[0]->pageCount = int(firstPages);
}

// 64 becomes 72, and 80 stays. Adding a whole Grid keeps the side a multiple of it, as the count
// of a page's cells needs.
static int NoPowerOfTwo(int side) { return std::has_single_bit(unsigned(side)) ? side + Grid : side; }

void Sheet::AddPage(Vector2Int lateSize) {
    // The shared part has to be parts[0]: Reserve and LateMemory count on that.
    if (pages.empty()) parts.push_back(Make<Part>(int(firstPages), Vector2Int(PageSize)));
    if (pages.size() < firstPages) pages.emplace_back(Vector2Int(PageSize)).MoveInto(*parts[0]);
    else pages.emplace_back(Vector2Int(NoPowerOfTwo(lateSize.x), NoPowerOfTwo(lateSize.y)));
}

// Most pictures have one of a few sizes. Memory that is freed and taken anew all the time ends up in pieces, between
// which the system gets none of it back.
Sheet::Part& Sheet::FindPart(Vector2Int size) {
    // A part of exactly this size changes hands with its storage, so nothing is allocated.
    Page* idle = FindIdle(size);
    return idle ? *idle->Leave() : *parts.emplace_back(Make<Part>(1, size));
}

Sheet::Page* Sheet::FindIdle(std::optional<Vector2Int> size) {
    constexpr double secondsOnCard = 0.1;  // which may be some frames behind
    Page* idle = nullptr;
    for (Page& page : pages | std::views::drop(firstPages))
        if (page.part && page.lastSeen < lastFrame - secondsOnCard && (!size || page.size == *size))
            if (!idle || page.lastSeen < idle->lastSeen) idle = &page;
    return idle;
}

Texture& Sheet::PartOf(int number) {
    // A uv on the top edge of the last page gives a number one too high.
    Page& page = pages[std::min(size_t(number), pages.size() - 1)];
    page.lastSeen = Clock::Now();
    return *page.part;
}

void Sheet::Part::Bind() {
    if (!BindStorage()) {
        Allocate(pageSize, pageCount, Levels);
        // Tenants that still wait are marked as in, so the loop finds them again. Without this
        // they would be uploaded twice.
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
    // Before the halving, so that the colour of clear pixels doesn't bleed into their neighbours
    // on the smaller levels.
    cell.Premultiply();
    cell = cell.Extended({CellSide(place.width, padding), CellSide(place.height, padding)}, Vector2Int(padding));

    const int page = pageCount > 1 ? place.y / PageSize : 0;
    // The corner of the cell, a multiple of Grid, so that it can be shifted down for each level
    // without a remainder: 24, 12, 6, 3.
    const Vector2Int corner(place.x - padding, place.y % PageSize - padding);
    for (int level = 0; level < Levels; ++level) {
        if (level > 0) cell = cell.Halved();
        Upload(cell, corner >> level, page, level);
    }
}

void Sheet::Show(const Geometry& geometry, std::span<const uint32_t> indices) {
    const double now = Clock::Now();
    for (size_t i = 0; i + 2 < indices.size(); i += 3) {
        const Vector2 uv = geometry.vertices[indices[i]].uv;
        Page& page = pages[std::min(size_t(uv.y), pages.size() - 1)];
        page.lastSeen = now;
        if (!page.part) page.MoveInto(FindPart(page.size));
        // The middle of the triangle surely lies inside its picture, where a corner may touch the
        // neighbour. The part must be there by now, as Call adds to its queue.
        if (page.missingCount > 0)
            page.Call((uv + geometry.vertices[indices[i + 1]].uv + geometry.vertices[indices[i + 2]].uv) / 3.f);
    }
}

void Sheet::Page::Add(Tenant tenant) { SetIn(tenants.emplace_back(std::move(tenant)), false); }

void Sheet::Page::Call(Vector2 uv) {
    // A uv of (0.5, 1.25) is the point (1020, 2550), in cell (127, 63) of page 1. The flag of that
    // cell spares the search through all tenants when nothing is missing there.
    const Vector2Int point(uv * float(PageSize)), cell(point.x / Grid, point.y % PageSize / Grid);
    if (cell.x < 0 || cell.x >= cells.x || cell.y < 0 || cell.y >= cells.y ||
        !missing[size_t(cell.y * cells.x + cell.x)])
        return;
    for (Tenant& tenant : tenants) {
        const RectInt& place = tenant.place;
        if (tenant.isIn || point.x < place.x || point.y < place.y || point.x > place.x + place.width ||
            point.y > place.y + place.height)
            continue;
        SetIn(tenant, true);
        part->arriving.push_back(&tenant);
    }
}

// Counts without looking at the old state, so it may be called only for a new tenant or a real
// change. Cells belong to one tenant each, so clearing their flags hides no other.
void Sheet::Page::SetIn(Tenant& tenant, bool isIn) {
    tenant.isIn = isIn;
    missingCount += isIn ? -1 : 1;
    const Vector2Int corner = Vector2Int(tenant.place.x, tenant.place.y % PageSize) - tenant.padding;
    const Vector2Int from = corner / Grid, size = Vector2Int(CellSide(tenant.place.width, tenant.padding),
                                                             CellSide(tenant.place.height, tenant.padding)) /
                                                  Grid;
    for (int y = from.y; y < from.y + size.y; ++y) std::fill_n(missing.begin() + y * cells.x + from.x, size.x, !isIn);
}

void Sheet::EndFrame() {
    constexpr double patience = 120, calm = 0.25;
    constexpr size_t enough = 32 << 20;
    // FindIdle measures from lastFrame, so this must be set before the loop.
    const double now = lastFrame = Clock::Now();
    // While Keep refuses, lastChange stays and the next frame asks again.
    if (lastChange && now - *lastChange >= calm && WarmMemory::Keep(WarmMemory::MostPieces)) lastChange.reset();
    while (Page* idle = FindIdle()) {
        // The idle page is the one unseen for longest, so if it may stay, the others may too.
        // Above 32 MiB the wait of 120 seconds is dropped.
        if (now - idle->lastSeen < patience && LateMemory() <= enough) break;
        std::erase(parts, idle->Leave());
        lastChange = now;
    }
}

void Sheet::Page::MoveInto(Part& target) {
    part = &target;
    part->pages.push_back(this);
}

// Empties the part's lists completely, which suits a late part, as it has a single page. Its
// tenants count as missing again, so the next Show can call them back.
Sheet::Part* Sheet::Page::Leave() {
    for (Tenant& tenant : tenants)
        if (tenant.isIn) SetIn(tenant, false);
    part->pages.clear();
    part->arriving.clear();
    return std::exchange(part, nullptr);
}

size_t Sheet::LateMemory() const {
    // This makes 5.3125 bytes, so a page of 1000 by 504 takes 2677500.
    constexpr double bytesInPixel = 4 * (1 + 1.0 / 4 + 1.0 / 16 + 1.0 / 64);  // on all levels
    double pixels = 0;
    for (const auto& part : parts | std::views::drop(1))
        if (part->IsStored()) pixels += double(part->pageSize.x) * part->pageSize.y;
    return size_t(pixels * bytesInPixel);
}

}
