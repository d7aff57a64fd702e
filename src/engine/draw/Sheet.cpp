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
    for (const auto& [name, json] : index) {
        const RectInt& place = entries.try_emplace(name, name, json).first->second.place;
        top = std::max(top, place.y - Padding + CellSide(place.height));
    }
}

const PictureEntry* Sheet::Find(std::string_view name) const {
    auto found = entries.find(name);
    return found == entries.end() ? nullptr : &found->second;
}

void Sheet::Request(const PictureEntry& entry) { tenants.push_back({entry.place, Padding, &entry}); }

Rect Sheet::Add(Bitmap bitmap) {
    Vector2Int corner = TakeCell({CellSide(bitmap.size.x, addedPadding), CellSide(bitmap.size.y, addedPadding)});
    auto place = RectInt::Between(corner + addedPadding, corner + addedPadding + bitmap.size);
    tenants.push_back({place, addedPadding, std::move(bitmap)});
    return Rect::Between(place.Min(), place.Max());
}

Vector2Int Sheet::TakeCell(Vector2Int size) {
    Shelf& shelf = shelves.try_emplace(size.y, Shelf{0, PageSize}).first->second;
    if (shelf.used + size.x > PageSize) {
        if (top % PageSize + size.y > PageSize) top = PagesFor(top) * PageSize;
        shelf = {std::exchange(top, top + size.y), 0};
    }
    return {std::exchange(shelf.used, shelf.used + size.x), shelf.y};
}

Vector2Int Sheet::Size() const { return Vector2Int(PageSize); }

void Sheet::Bind() {
    if (!BindStorage() || PagesFor(top) > allocatedPages) {
        // With room for the letters to come, since growing means filling it anew.
        allocatedPages = PagesFor(top + PageSize / 2);
        Allocate(Size(), allocatedPages, Levels);
        movedIn = 0;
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
