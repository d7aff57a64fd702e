#pragma once

#include <array>
#include <cairo.h>
#include <functional>
#include <memory>
#include <string>

// Pixels to draw on.
class Surface {
public:
    Surface(int width, int height);
    // Throws when the bytes are no WebP.
    static Surface FromWebp(const std::string& bytes);

    void Draw(const std::function<void(cairo_t*)>& draw);
    Surface Scaled(int width, int height) const;
    // The box around all that isn't clear, from 0 to 1: left, bottom, right, top.
    std::array<double, 4> Ink() const;
    // Rows from the bottom up, four bytes a pixel, packed so that the game reads a large picture within a frame.
    std::string Pack() const;
    std::string ToPng() const;

private:
    std::unique_ptr<cairo_surface_t, void (*)(cairo_surface_t*)> surface;
};
