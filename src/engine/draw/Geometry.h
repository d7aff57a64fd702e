#pragma once

#include "engine/system/Math.h"

namespace Engine {

// A colour in four bytes, not multiplied by its alpha.
struct Color32 {
    uint8_t r = 255, g = 255, b = 255, a = 255;

    constexpr Color32() = default;
    constexpr Color32(uint8_t r, uint8_t g, uint8_t b, uint8_t a) : r(r), g(g), b(b), a(a) {}
    Color32(Color color);
    Color ToColor() const { return {r / 255.f, g / 255.f, b / 255.f, a / 255.f}; }
    Color32 operator*(Color32 other) const;
    bool operator==(const Color32&) const = default;
};

// The one form in which everything is drawn. v grows upward; take a picture's from Sprite::Uv.
struct Vertex {
    Vector3 position;
    Vector2 uv;
    Color32 color;
};

Bounds BoundsOf(std::span<const Vertex> vertices);

// Triangles that their owner builds when something changes, and keeps. Clearing keeps the memory.
struct Geometry {
    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;  // three a triangle; the winding doesn't matter

    bool IsEmpty() const { return indices.empty(); }
    void Clear();
    // The corners in their order around it.
    void AddQuad(const Vertex& a, const Vertex& b, const Vertex& c, const Vertex& d);
    // At z = 0: lower left, upper left, upper right, lower right.
    void AddQuad(Rect place, Rect uv, Color32 color);
    Bounds GetBounds() const { return BoundsOf(vertices); }
};

}
