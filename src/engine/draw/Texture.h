#pragma once

#include "engine/draw/Bitmap.h"
#include "engine/object/Type.h"

namespace Engine {

// Pixels that can be drawn. They reach the graphics card when they are first drawn, so no window is needed before.
// Whoever makes one owns it: Make<Texture>(size). What still shows a destroyed one draws nothing.
class Texture : public Object {
    OBJECT(Texture, Object)
public:
    enum class Filter { Smooth, Point };
    enum class Wrap { Clamp, Repeat };

    explicit Texture(Vector2Int size = {1, 1});  // white
    explicit Texture(Bitmap bitmap);
    // A picture of art/ as a texture of its own, which repeats. Null, and silent, when there is none.
    static Texture* FindAsset(std::string_view name);
    // Takes those off the card that were not drawn since the last call; they come back when they are drawn again.
    static void DropUnused();

    const std::string& Name() const { return name; }
    void SetName(std::string_view value) { name = value; }
    virtual Vector2Int Size() const { return bitmap.size; }
    Rect UvOf(Rect pixels) const {
        return Rect::Between(pixels.Min() / Vector2(Size()), pixels.Max() / Vector2(Size()));
    }
    void SetFilter(Filter value);
    void SetWrap(Wrap value);

    const Bitmap& Pixels() const { return bitmap; }
    void SetPixels(Bitmap value);
    // Three bytes a pixel, rows from the bottom up. False, and no change, when their number doesn't fit the size.
    bool SetRgb(Vector2Int size, std::span<const uint8_t> bytes);
    // WebP, PNG or JPEG; it takes the picture's size. False, and no change, when the bytes are no picture.
    bool Load(std::string_view bytes);
    std::string ToPng() const { return bitmap.ToPng(); }

    // Makes it the one that is drawn with.
    virtual void Bind();
    // Then Size is that of one page, and the whole part of v tells the page.
    virtual bool HasPages() const { return false; }
    // What to bind for a page.
    virtual Texture& PartOf(int) { return *this; }
    // By what u and v grow on a page that is only the lower left part of a whole one; 0 without pages.
    virtual Vector2 PageStretch() const { return Vector2(0); }

protected:
    // Binds new, empty storage in the place of the old.
    void Allocate(Vector2Int size, int pages, int levels);
    // False when there is no storage yet.
    bool BindStorage();
    bool IsStored() const { return storage; }
    void FreeStorage();
    static void Upload(const Bitmap& premultiplied, Vector2Int place, int page, int level);

private:
    void OnRelease() override { FreeStorage(); }
    void FreeIfUnused();

    std::string name;
    Bitmap bitmap;
    Filter filter = Filter::Smooth;
    Wrap wrap = Wrap::Clamp;
    unsigned storage = 0;
    bool drawn = false;  // since the last DropUnused
};

}
