/*
 * Wraps a cairo ARGB32 image, which FromWebp fills from decoded bytes and Draw paints on through a
 * short-lived cairo context. Scaled draws one surface onto a new one, while Ink, Pack and ToPng
 * only read the pixels. Cairo keeps rows from the top down with colours multiplied by alpha. Ink
 * and Pack turn that into heights counted from the bottom, and Pack also divides the alpha out
 * again.
 */
#include "Surface.h"

#include <stdexcept>
#include <webp/decode.h>
#include <zstd.h>

Surface::Surface(int width, int height)
    : surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height), cairo_surface_destroy) {}

Surface Surface::FromWebp(const std::string& bytes) {
    auto* data = reinterpret_cast<const uint8_t*>(bytes.data());
    WebPDecoderConfig config;
    if (!WebPInitDecoderConfig(&config) || WebPGetFeatures(data, bytes.size(), &config.input) != VP8_STATUS_OK)
        throw std::runtime_error("its icon is no picture");

    // The decoder writes straight into cairo's own buffer, so the size must be known from the
    // header before the surface is made. MODE_bgrA is blue, green, red, alpha with multiplied
    // colours, which is how ARGB32 lies in memory on a little-endian machine.
    Surface result(config.input.width, config.input.height);
    cairo_surface_t* target = result.surface.get();
    int stride = cairo_image_surface_get_stride(target);
    config.output.colorspace = MODE_bgrA;
    config.output.is_external_memory = 1;
    config.output.u.RGBA = {cairo_image_surface_get_data(target), stride, size_t(stride * config.input.height)};
    if (WebPDecode(data, bytes.size(), &config) != VP8_STATUS_OK) throw std::runtime_error("its icon is damaged");
    // The pixels were written without cairo's knowledge, so it has to be told before anyone draws
    // from them.
    cairo_surface_mark_dirty(target);
    return result;
}

void Surface::Draw(const std::function<void(cairo_t*)>& draw) {
    std::unique_ptr<cairo_t, void (*)(cairo_t*)> context(cairo_create(surface.get()), cairo_destroy);
    draw(context.get());
}

Surface Surface::Scaled(int width, int height) const {
    Surface result(width, height);
    result.Draw([&](cairo_t* context) {
        // The scale must be set before the source, since cairo fixes a source's place and size by
        // the transformation in force when it is set.
        cairo_scale(context, double(width) / cairo_image_surface_get_width(surface.get()),
                    double(height) / cairo_image_surface_get_height(surface.get()));
        cairo_set_source_surface(context, surface.get(), 0, 0);
        cairo_paint(context);
    });
    return result;
}

std::array<double, 4> Surface::Ink() const {
    cairo_surface_flush(surface.get());
    int width = cairo_image_surface_get_width(surface.get()), height = cairo_image_surface_get_height(surface.get());
    auto* pixel = reinterpret_cast<const uint32_t*>(cairo_image_surface_get_data(surface.get()));
    int left = width, bottom = height, right = 0, top = 0;
    // Memory begins with the top row, so y falls while the pointer rises, and the last row with
    // ink leaves its y in bottom. In a 10 by 10 picture with a single dot in the top row at x = 3,
    // the result is 0.3, 0.9, 0.4, 1.
    for (int y = height - 1; y >= 0; --y)
        for (int x = 0; x < width; ++x) {
            if (*pixel++ >> 24 == 0) continue;
            left = std::min(left, x), right = std::max(right, x + 1);
            bottom = y, top = std::max(top, y + 1);
        }
    // Any ink makes right at least 1, so 0 means a clear picture, which yields four zeros.
    if (right == 0) return {};
    return {double(left) / width, double(bottom) / height, double(right) / width, double(top) / height};
}

std::string Surface::Pack() const {
    cairo_surface_flush(surface.get());
    const int width = cairo_image_surface_get_width(surface.get()),
              height = cairo_image_surface_get_height(surface.get());
    auto* pixels = reinterpret_cast<const uint32_t*>(cairo_image_surface_get_data(surface.get()));
    std::string bytes;
    bytes.reserve(size_t(width) * size_t(height) * 4);
    for (int y = height - 1; y >= 0; --y)
        for (const uint32_t *pixel = pixels + y * width, *end = pixel + width; pixel != end; ++pixel) {
            // Its colours are multiplied by the alpha.
            const uint32_t alpha = *pixel >> 24;
            // Red, green, blue, rounded to the nearest: a stored 64 under alpha 128 becomes (64 *
            // 255 + 64) / 128 = 128. A clear pixel would divide by zero, so it becomes black.
            for (int shift : {16, 8, 0}) bytes += char(alpha ? ((*pixel >> shift & 255) * 255 + alpha / 2) / alpha : 0);
            bytes += char(alpha);
        }

    std::string packed(ZSTD_compressBound(bytes.size()), 0);
    const size_t size = ZSTD_compress(packed.data(), packed.size(), bytes.data(), bytes.size(), 9);
    if (ZSTD_isError(size)) throw std::runtime_error(ZSTD_getErrorName(size));
    packed.resize(size);
    return packed;
}

std::string Surface::ToPng() const {
    std::string png;
    auto append = [](void* to, const unsigned char* bytes, unsigned count) {
        static_cast<std::string*>(to)->append(reinterpret_cast<const char*>(bytes), count);
        return CAIRO_STATUS_SUCCESS;
    };
    if (cairo_status_t status = cairo_surface_write_to_png_stream(surface.get(), append, &png))
        throw std::runtime_error(cairo_status_to_string(status));
    return png;
}
