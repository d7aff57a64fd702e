#include "engine/draw/Sheet.h"

#include "engine/draw/SheetFormat.h"
#include "engine/object/Assets.h"
#include "engine/object/Fields.h"
#include "engine/system/Disk.h"
#include "engine/system/Log.h"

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
    tenants.push_back({RectInt::Between(corner, corner + size), padding, std::move(pixels)});
    return Rect::Between(corner, corner + size);
}

Vector2Int Sheet::TakeCell(Vector2Int size) {
    for (size_t page = 0;; ++page) {
        if (page == rooms.size()) rooms.push_back({RectInt(0, 0, PageSize, PageSize)});
        if (auto corner = TakeFrom(rooms[page], size)) return *corner + Vector2Int(0, int(page) * PageSize);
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
    const int needed = int(rooms.size()), formerPages = allocatedPages;
    if (!BindStorage()) {
        allocatedPages = needed;
        Allocate(Size(), needed, Levels);
        movedIn = 0;
    } else if (needed > formerPages) {
        allocatedPages = needed;
        Grow(Size(), formerPages, needed, Levels);
    }
    while (movedIn < tenants.size()) MoveIn(tenants[movedIn++]);
}

void Sheet::MoveIn(const Tenant& tenant) {
    auto& [place, padding, pixels] = tenant;
    Bitmap cell = std::visit([](const auto& held) { return BitmapOf(held); }, pixels);
    cell.Premultiply();
    cell = cell.Extended({CellSide(place.width, padding), CellSide(place.height, padding)}, Vector2Int(padding));

    Vector2Int corner(place.x - padding, place.y % PageSize - padding);
    for (int level = 0; level < Levels; ++level) {
        if (level > 0) cell = cell.Halved();
        Upload(cell, corner >> level, place.y / PageSize, level);
    }
}

}
