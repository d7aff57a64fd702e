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

static int PagesFor(int height) { return (height + PageSize - 1) / PageSize; }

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

Rect Sheet::Settle(Vector2Int size, int padding, Pixels pixels) {
    Vector2Int corner = TakeCell({CellSide(size.x, padding), CellSide(size.y, padding)}) + padding;
    tenants.push_back({RectInt::Between(corner, corner + size), padding, std::move(pixels)});
    return Rect::Between(corner, corner + size);
}

// In the lowest shelf that is high enough, unless much of its height would be wasted.
Vector2Int Sheet::TakeCell(Vector2Int size) {
    const int highest = size.y + size.y / 4;
    Shelf* best = nullptr;
    for (Shelf& shelf : shelves)
        if (shelf.height >= size.y && shelf.height <= highest && shelf.used + size.x <= PageSize)
            if (!best || shelf.height < best->height) best = &shelf;
    if (!best) {
        if (top % PageSize + size.y > PageSize) top = PagesFor(top) * PageSize;
        best = &shelves.emplace_back(Shelf{std::exchange(top, top + size.y), size.y, 0});
    }
    return {std::exchange(best->used, best->used + size.x), best->y};
}

Vector2Int Sheet::Size() const { return Vector2Int(PageSize); }

void Sheet::Bind() {
    const int needed = PagesFor(top), formerPages = allocatedPages;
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
    auto* entry = std::get_if<const PictureEntry*>(&pixels);
    Bitmap cell = entry ? (*entry)->ReadPixels() : std::get<Bitmap>(pixels);
    cell.Premultiply();
    cell = cell.Extended({CellSide(place.width, padding), CellSide(place.height, padding)}, Vector2Int(padding));

    Vector2Int corner(place.x - padding, place.y % PageSize - padding);
    for (int level = 0; level < Levels; ++level) {
        if (level > 0) cell = cell.Halved();
        Upload(cell, corner >> level, place.y / PageSize, level);
    }
}

}
