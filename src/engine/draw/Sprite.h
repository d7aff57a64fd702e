#pragma once

#include "engine/draw/Texture.h"

namespace Engine {

struct PictureEntry;

enum class SpriteDrawMode : uint8_t {
    Simple,
    Sliced,  // its margins keep their size
    Tiled    // what lies between them does too, and repeats from the lower left
};
ENUM(SpriteDrawMode, Simple, Sliced, Tiled)

// A rectangle of a texture. Those of art/ are named by their file's bare name; see art/README.md.
class Sprite : public Object {
    OBJECT(Sprite, Object)
public:
    // With this many, a picture in the world has its own size on a screen 900 high, at the nearest zoom.
    static constexpr float WorldPixelsPerUnit = 900 / 13.2f;

    // A part of a texture that somebody else owns, in its pixels.
    Sprite(Texture& texture, Rect rectangle, Vector2 pivot = Vector2(0.5f), float pixelsPerUnit = WorldPixelsPerUnit);
    explicit Sprite(const PictureEntry& entry);

    // Null, and silent, when there is none.
    static Sprite* Find(std::string_view name);
    // For an unknown name a marker, and one error.
    static Sprite& Get(std::string_view name);
    static Sprite& Marker();
    static Sprite* FindAsset(std::string_view name) { return name.empty() ? nullptr : &Get(name); }
    // Plain shapes that take their uv from this one share a draw call with pictures and letters.
    static Sprite& White();

    const std::string& Name() const { return name; }
    std::string LogName() const override { return name; }

    // As it is meant to be shown, in the interface's units; its texture may hold it finer than that.
    Vector2 PixelSize() const { return pixelSize; }
    // From (0, 0) at the lower left to (1, 1).
    Vector2 Pivot() const { return pivot; }
    // What slicing doesn't stretch: left, bottom, right, top, measured like PixelSize.
    Vector4 Margins() const { return margins; }
    float PixelsPerUnit() const { return pixelsPerUnit; }
    // In world units, around the pivot.
    Vector2 Size() const { return pixelSize / pixelsPerUnit; }
    Rect LocalRect() const { return Rect::Between(-pivot * Size(), (1.f - pivot) * Size()); }

    // Null once a texture of somebody else is gone. Ask each sprite that is drawn: that brings its pixels in.
    Texture* GetTexture() const;
    // In the texture's pixels.
    Rect TextureRect() const { return TakePlace(), rectangle; }
    Rect Uv() const { return TakePlace(), uv; }
    // Without the clear edges of a picture of art/.
    Rect TrimmedUv() const;

    // Each adds the picture over a rectangle.
    void AddSimple(Geometry& geometry, Rect place, Color32 color) const { geometry.AddQuad(place, Uv(), color); }
    // Looks the same, but leaves out the clear edges, which cost as much to draw as the rest.
    void AddTrimmed(Geometry& geometry, Rect place, Color32 color) const;
    // Trimmed where it is simple. The scale turns PixelSize and Margins into the rectangle's units.
    void Add(Geometry& geometry, Rect place, Color32 color, SpriteDrawMode mode, float scale) const;

private:
    // A picture of art/ lies in the sheet from the first time on that somebody wants to draw it.
    void TakePlace() const {
        if (entry && !hasPlace) FetchPlace();
    }
    void FetchPlace() const;

    std::string name;
    const PictureEntry* entry = nullptr;
    Ref<Texture> texture;
    mutable Rect rectangle, uv;
    Vector2 pixelSize, pivot;
    Vector4 margins;
    float pixelsPerUnit;
    mutable bool hasPlace = false;
};

}
