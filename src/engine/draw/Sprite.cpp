/*
 * Makes sprites, finds them by name and turns them into quads. A sprite from a PictureEntry starts
 * without a place; TakePlace fetches one from the sheet when its uv, rectangle or texture is first
 * asked for, so code here that reads uv directly has to call it before. Find, Marker and White
 * keep what they make, so later calls give the same sprite. Add cuts both axes into strips and
 * draws each crossing of a row and a column.
 */
#include "engine/draw/Sprite.h"

#include "engine/draw/PictureEntry.h"
#include "engine/draw/Sheet.h"
#include "engine/object/Assets.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"

namespace Engine {

FIELDS(Sprite)

namespace {

template <class... Args> Sprite* KeepSprite(Args&&... args) {
    return &Assets::Keep(Make<Sprite>(std::forward<Args>(args)...));
}

// The part is given in fractions of the whole: (0.5, 0, 0.5, 1) is its right half.
Rect PartOf(const Rect& whole, const Rect& part) {
    return {whole.x + whole.width * part.x, whole.y + whole.height * part.y, whole.width * part.width,
            whole.height * part.height};
}

// A stretch along one axis, and the part of the picture that it shows.
struct Strip {
    float from, to, uvFrom, uvTo;
};

struct Axis {
    float start, length, uvStart, uvLength;
    float pictureLength, lowMargin, highMargin;

    // With a length of 200, a picture of 50, margins of 10 and a scale of 2, the margins end at 20
    // and 180. Tiles of 60 then begin at 20, 80 and 140, and the last shows two thirds of its
    // picture. Untiled, one strip spans all 160.
    void Cut(float scale, bool tiled, std::vector<Strip>& strips) const {
        constexpr float mostTiles = 256;
        strips.clear();
        // Margins that don't fit shrink together.
        float margins = lowMargin + highMargin, fit = margins * scale > length ? length / margins : scale;
        float low = start + lowMargin * fit, high = start + length - highMargin * fit;
        float uvLow = uvStart + uvLength * lowMargin / pictureLength;
        float uvHigh = uvStart + uvLength * (1 - highMargin / pictureLength);

        if (lowMargin > 0) strips.push_back({start, low, uvStart, uvLow});
        float tile = tiled ? (pictureLength - margins) * scale : 0;
        // Tiles grow rather than exceed mostTiles. A picture that is all margin has no tile to
        // repeat, so its middle is stretched.
        tile = tile > 0 ? std::max(tile, (high - low) / mostTiles) : high - low;
        // The small deduction keeps a rounding error from adding a sliver of a tile at the end.
        for (int i = 0, count = tile > 0 ? CeilTo((high - low) / tile - 1e-4f) : 0; i < count; ++i) {
            // The last one ends exactly at high, so no gap opens before the margin.
            float from = low + tile * float(i), to = i + 1 < count ? low + tile * float(i + 1) : high;
            strips.push_back({from, to, uvLow, Lerp(uvLow, uvHigh, (to - from) / tile)});
        }
        if (highMargin > 0) strips.push_back({high, start + length, uvHigh, uvStart + uvLength});
    }
};

}

Sprite::Sprite(Texture& texture, Rect rectangle, Vector2 pivot, float pixelsPerUnit)
    : name(texture.Name()), texture(&texture), rectangle(rectangle), uv(texture.UvOf(rectangle)),
      pixelSize(rectangle.Size()), pivot(pivot), pixelsPerUnit(pixelsPerUnit) {}

// The empty rectangle stands until FetchPlace; the size comes from the entry, so measuring a
// sprite takes no room in the sheet.
Sprite::Sprite(const PictureEntry& entry) : Sprite(Sheet::Get(), Rect(), entry.pivot, entry.pixelsPerUnit) {
    this->entry = &entry;
    name = entry.name;
    pixelSize = entry.size;
    margins = entry.margins;
}

Sprite* Sprite::Find(std::string_view name) {
    static NameMap<Ref<Sprite>> known;
    // A reference that has become null counts as unknown, and the sprite is made anew.
    if (auto found = known.find(name); found != known.end() && found->second) return found->second;
    const PictureEntry* entry = PictureEntry::Find(name);
    if (!entry) return nullptr;
    return known[entry->name] = KeepSprite(*entry);
}

Sprite& Sprite::Get(std::string_view name) {
    // Remembers each unknown name, so that asking every frame logs it once.
    static std::set<std::string, std::less<>> missed;
    if (Sprite* sprite = Find(name)) return *sprite;
    if (!missed.contains(name)) Log::Error(Format("There is no picture \"{0}\"", *missed.emplace(name).first));
    return Marker();
}

Sprite& Sprite::Marker() {
    static Ref<Sprite> marker;
    if (!marker) {
        marker = KeepSprite(Sheet::Get(), Sheet::Get().Add(PictureEntry::Marker({64, 64})));
        marker->name = "Missing";
    }
    return *marker;
}

Sprite& Sprite::White() {
    static Ref<Sprite> white;
    if (!white) {
        // The middle of a larger white, so that no neighbour shines in from any distance.
        Vector2 center = Sheet::Get().Add(Bitmap({20, 20}, Color32())).Center();
        // Pixels 8 to 12 of the 20, which leaves eight white ones on each side: one pixel of the
        // smallest level.
        white = KeepSprite(Sheet::Get(), Rect::Between(center - 2.f, center + 2.f));
        white->name = "White";
    }
    return *white;
}

Texture* Sprite::GetTexture() const {
    TakePlace();
    return texture;
}

void Sprite::FetchPlace() const {
    hasPlace = true;
    rectangle = Sheet::Get().Add(*entry);
    uv = Sheet::Get().UvOf(rectangle);
}

Rect Sprite::TrimmedUv() const { return entry ? PartOf(Uv(), entry->outline) : uv; }

// Place and uv are cut by the same fractions, so what is left neither moves nor changes its scale.
void Sprite::AddTrimmed(Geometry& geometry, Rect place, Color32 color) const {
    if (entry) geometry.AddQuad(PartOf(place, entry->ink), PartOf(Uv(), entry->ink), color);
    else AddSimple(geometry, place, color);
}

void Sprite::Add(Geometry& geometry, Rect place, Color32 color, SpriteDrawMode mode, float scale) const {
    // Kept between calls for their memory; Cut clears them first.
    static std::vector<Strip> columns, rows;
    if (mode == SpriteDrawMode::Simple) return AddTrimmed(geometry, place, color);
    // Also keeps Cut from dividing up a stretch of no length.
    if (!(place.width > 0 && place.height > 0)) return;
    TakePlace();
    const bool tiled = mode == SpriteDrawMode::Tiled;
    Axis{place.x, place.width, uv.x, uv.width, pixelSize.x, margins.x, margins.z}.Cut(scale, tiled, columns);
    Axis{place.y, place.height, uv.y, uv.height, pixelSize.y, margins.y, margins.w}.Cut(scale, tiled, rows);
    for (const Strip& row : rows)
        for (const Strip& column : columns)
            geometry.AddQuad(Rect::Between({column.from, row.from}, {column.to, row.to}),
                             Rect::Between({column.uvFrom, row.uvFrom}, {column.uvTo, row.uvTo}), color);
}

}
