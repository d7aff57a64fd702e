/*
 * Looks up pictures by name in an index that is read at the first call, and reads their pixels on
 * demand. The constructor turns an entry of the index into sizes and fractions, with fallbacks for
 * values that can't be read as numbers. An unknown name gives null, while a known picture without
 * usable pixels gives a marker of the same size.
 */
#include "engine/draw/PictureEntry.h"

#include "engine/draw/SheetFormat.h"
#include "engine/draw/Sprite.h"
#include "engine/system/Disk.h"
#include "engine/system/Json.h"
#include "engine/system/Log.h"

namespace Engine {

static Vector4 Numbers(const JsonValue& list) {
    Vector4 numbers;
    for (int i = 0; i < 4; ++i) numbers[i] = list.AsArray()[size_t(i)].As<float>().value_or(0);
    return numbers;
}

PictureEntry::PictureEntry(std::string name, const JsonValue& json)
    : name(std::move(name)), size(Numbers(json["size"])), pivot(Numbers(json["pivot"])),
      margins(Numbers(json["margins"])),
      pixelsPerUnit(json["pixelsPerUnit"].As<float>().value_or(Sprite::WorldPixelsPerUnit)) {
    // No larger than its cell fits into a page.
    pixels = glm::clamp(Vector2Int(Numbers(json["pixels"])), 1, SheetFormat::PageSize - 2 * SheetFormat::Padding);
    Vector4 edges = Numbers(json["ink"]);
    outline = Rect::Between(Vector2(edges), {edges.z, edges.w});
    // With the rim into which smoothing carries it.
    Vector2 rim = 2.f / Vector2(pixels);
    // The rim is two pixels as a fraction: at 100 by 50 pixels it is (0.02, 0.04), so edges of
    // 0.1, 0.1, 0.9, 0.98 become 0.08, 0.06, 0.92 and 1, the last one cut off. The lower limit of
    // 1 on the pixels keeps this from dividing by zero.
    ink = Rect::Between(glm::max(Vector2(edges) - rim, 0.f), glm::min(Vector2(edges.z, edges.w) + rim, 1.f));
}

static NameMap<PictureEntry> ReadAll() {
    JsonObject index = JsonObject::FromJson(Disk::Read(PictureEntry::Folder() / "index.json").value_or(""));
    if (!index) Log::Error("The list of pictures is missing or damaged");
    NameMap<PictureEntry> entries;
    for (const auto& [name, json] : index) entries.try_emplace(name, name, json);
    return entries;
}

const PictureEntry* PictureEntry::Find(std::string_view name) {
    // Not changed after it is built, so the pointers given out stay valid.
    static const NameMap<PictureEntry> entries = ReadAll();
    auto found = entries.find(name);
    return found == entries.end() ? nullptr : &found->second;
}

std::filesystem::path PictureEntry::Folder() { return Disk::ProgramFolder() / "art"; }

Bitmap PictureEntry::ReadPixels() const {
    const std::string packed = Disk::Read(Folder() / (name + ".pixels")).value_or("");
    if (std::optional<Bitmap> bitmap = Bitmap::Unpack(packed, pixels)) return std::move(*bitmap);
    Log::Error(Format("The picture \"{0}\" is missing or damaged", name));
    return Marker(pixels);
}

Bitmap PictureEntry::Marker(Vector2Int size) {
    Bitmap marker(size, {255, 0, 255, 255});
    // At 8 by 8, rows 0 to 3 are dark in columns 4 to 7 and rows 4 to 7 in columns 0 to 3.
    for (int y = 0; y < size.y; ++y)
        std::fill_n(marker.Row(y) + (y < size.y / 2 ? size.x / 2 : 0), size.x / 2, Color32(64, 0, 64, 255));
    return marker;
}

}
