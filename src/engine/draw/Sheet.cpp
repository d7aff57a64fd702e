#include "engine/draw/Sheet.h"

#include "engine/draw/SheetFormat.h"
#include "engine/object/Assets.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Disk.h"
#include "engine/system/Log.h"

#include <GLES3/gl3.h>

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

// Within the texture that is bound.
static void CopyPage(int from, int to, Vector2Int size, int levels) {
    GLint texture = 0, drawnFrom = 0;
    GLuint frame = 0;
    glGetIntegerv(GL_TEXTURE_BINDING_2D_ARRAY, &texture);
    glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &drawnFrom);
    glGenFramebuffers(1, &frame);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
    for (int level = 0; level < levels; ++level) {
        glFramebufferTextureLayer(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GLuint(texture), level, from);
        glCopyTexSubImage3D(GL_TEXTURE_2D_ARRAY, level, 0, 0, to, 0, 0, size.x >> level, size.y >> level);
    }
    glBindFramebuffer(GL_READ_FRAMEBUFFER, GLuint(drawnFrom));
    glDeleteFramebuffers(1, &frame);
}

Sheet::Sheet() {
    SetName("Sheet");
    JsonObject index = JsonObject::FromJson(Disk::Read(PictureEntry::Folder() / "index.json").value_or(""));
    if (!index) Log::Error("The list of pictures is missing or damaged");
    for (const auto& [name, json] : index) entries.try_emplace(name, name, json);
}

const PictureEntry* Sheet::Find(std::string_view name) const {
    auto found = entries.find(name);
    return found == entries.end() ? nullptr : &found->second;
}

Rect Sheet::Add(const PictureEntry& entry) { return Settle(entry.pixels, Padding, &entry); }

Rect Sheet::Add(Bitmap bitmap) {
    const Vector2Int size = bitmap.size;
    return Settle(size, addedPadding, std::move(bitmap));
}

Rect Sheet::Add(Coverage letter) {
    const Vector2Int size = letter.size;
    return Settle(size, addedPadding, std::move(letter));
}

Rect Sheet::Settle(Vector2Int size, int padding, Pixels pixels) {
    Vector2Int corner = TakeCell({CellSide(size.x, padding), CellSide(size.y, padding)}) + padding;
    const RectInt place = RectInt::Between(corner, corner + size);
    std::deque<Tenant>& neighbours = pages[size_t(corner.y / PageSize)].tenants;
    arriving.push_back(&neighbours.emplace_back(Tenant{place, padding, std::move(pixels)}));
    return Rect::Between(corner, corner + size);
}

Vector2Int Sheet::TakeCell(Vector2Int size) {
    for (size_t page = 0;; ++page) {
        if (page == pages.size()) pages.emplace_back();
        if (auto corner = TakeFrom(pages[page].rooms, size)) return *corner + Vector2Int(0, int(page) * PageSize);
    }
}

// From the room that it fills best in one direction. The rest is cut so that the larger piece stays whole.
std::optional<Vector2Int> Sheet::TakeFrom(std::vector<RectInt>& rooms, Vector2Int size) {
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

void Sheet::Bind() {
    if (!BindStorage()) {
        // The card has lost all of it.
        arriving.clear();
        for (Page& page : pages) {
            page.layer = -1;
            for (Tenant& tenant : page.tenants)
                if (tenant.isIn) arriving.push_back(&tenant);
        }
        layerCount = 0;
    }
    if (arriving.empty()) return;
    MakeLayers();
    for (const Tenant* tenant : arriving) MoveIn(*tenant);
    arriving.clear();
}

int Sheet::FreeLayer() const {
    int layer = 0;
    while (std::ranges::find(pages, layer, &Page::layer) != pages.end()) ++layer;
    return layer;
}

void Sheet::MakeLayers() {
    int needed = layerCount;
    for (const Tenant* tenant : arriving) {
        Page& page = PageOf(*tenant);
        if (page.layer < 0) page.layer = FreeLayer();
        needed = std::max(needed, page.layer + 1);
    }
    if (layerCount == 0) Allocate(Size(), needed, Levels);
    else if (needed > layerCount) Grow(Size(), layerCount, needed, Levels);
    layerCount = needed;
    for (size_t i = 0; i < std::min(pages.size(), layers.size()); ++i) layers[i] = float(std::max(pages[i].layer, 0));
}

void Sheet::MoveIn(const Tenant& tenant) {
    auto& [place, padding, pixels, isIn] = tenant;
    Bitmap cell = std::visit([](const auto& held) { return BitmapOf(held); }, pixels);
    cell.Premultiply();
    cell = cell.Extended({CellSide(place.width, padding), CellSide(place.height, padding)}, Vector2Int(padding));

    Vector2Int corner(place.x - padding, place.y % PageSize - padding);
    for (int level = 0; level < Levels; ++level) {
        if (level > 0) cell = cell.Halved();
        Upload(cell, corner >> level, PageOf(tenant).layer, level);
    }
}

uint64_t Sheet::Show(const Geometry& geometry, std::span<const uint32_t> indices) {
    uint64_t shown = 0;
    for (size_t i = 0; i + 2 < indices.size(); i += 3) {
        const Vector2 uv = geometry.vertices[indices[i]].uv;
        const auto number = size_t(uv.y);
        shown |= uint64_t(1) << std::min(number, layers.size() - 1);
        if (number < pages.size() && !pages[number].missing.empty())
            CallBack(pages[number],
                     (uv + geometry.vertices[indices[i + 1]].uv + geometry.vertices[indices[i + 2]].uv) / 3.f);
    }
    return shown;
}

void Sheet::CallBack(Page& page, Vector2 uv) {
    const Vector2Int point(uv * float(PageSize)), cell(point.x / Grid, point.y % PageSize / Grid);
    auto missing = [&](int x, int y) { return page.missing[size_t(y * PageSize / Grid + x)]; };
    if (cell.x < 0 || cell.x >= PageSize / Grid || cell.y < 0 || !missing(cell.x, cell.y)) return;
    missing(cell.x, cell.y) = false;
    for (Tenant& tenant : page.tenants) {
        const RectInt& place = tenant.place;
        if (point.x < place.x || point.y < place.y || point.x > place.x + place.width ||
            point.y > place.y + place.height || std::exchange(tenant.isIn, true))
            continue;
        arriving.push_back(&tenant);
        for (int y = place.y % PageSize / Grid; y < (place.y % PageSize + place.height) / Grid; ++y)
            for (int x = place.x / Grid; x < (place.x + place.width) / Grid; ++x) missing(x, y) = false;
    }
}

void Sheet::Keep(uint64_t shown) {
    constexpr int kept = 5;  // as many as a town with its most common windows needs
    constexpr double patience = 15;
    const double now = Clock::Now();
    for (size_t i = 0; i < pages.size(); ++i)
        if (shown >> std::min(i, layers.size() - 1) & 1) pages[i].lastSeen = now;
    if (layerCount <= kept) return;

    int used = int(std::ranges::count_if(pages, [](const Page& page) { return page.layer >= 0; }));
    const int before = used;
    for (; used > kept; --used) {
        Page* oldest = nullptr;
        for (Page& page : pages)
            if (page.layer >= 0 && (!oldest || page.lastSeen < oldest->lastSeen)) oldest = &page;
        if (now - oldest->lastSeen < patience) break;
        Drop(*oldest);
    }
    if (used < before) Shrink();
}

void Sheet::Drop(Page& page) {
    page.layer = -1;
    page.missing.assign(size_t(PageSize / Grid) * size_t(PageSize / Grid), true);
    for (Tenant& tenant : page.tenants) tenant.isIn = false;
}

// The last layers move into the gaps, and the texture is made anew without them.
void Sheet::Shrink() {
    if (!BindStorage()) return;
    std::erase_if(arriving, [](const Tenant* tenant) { return !tenant->isIn; });
    const int used = int(std::ranges::count_if(pages, [](const Page& page) { return page.layer >= 0; }));
    for (Page& page : pages) {
        if (page.layer < used) continue;
        const int free = FreeLayer();
        CopyPage(std::exchange(page.layer, free), free, Size(), Levels);
    }
    Grow(Size(), used, used, Levels);
    layerCount = used;
    for (size_t i = 0; i < std::min(pages.size(), layers.size()); ++i) layers[i] = float(std::max(pages[i].layer, 0));
}

}
