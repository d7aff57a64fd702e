/*
 * Decodes WebP, PNG and JPEG into RGBA pixels and works on such pixels in memory. Decode picks a
 * decoder by the first bytes; each one reads the header, checks the size with FitsTexture before
 * it allocates, and gives nothing on failure. The decoders fill rows from the top down, so Decode
 * flips the result into the bottom-up order of Bitmap. Coverage keeps one byte of alpha per pixel,
 * compressed, until ToBitmap makes white pixels of it.
 */
#include "engine/draw/Bitmap.h"

#include "engine/object/Failure.h"

#include <png.h>
#include <stb_image_write.h>
#include <turbojpeg.h>
#include <webp/decode.h>
#include <zstd.h>

namespace Engine {

bool Bitmap::FitsTexture(Vector2Int size) { return size.x > 0 && size.y > 0 && size.x <= 8192 && size.y <= 8192; }

static std::optional<Bitmap> DecodeWebp(const uint8_t* bytes, size_t count) {
    Vector2Int size;
    if (!WebPGetInfo(bytes, count, &size.x, &size.y) || !Bitmap::FitsTexture(size)) return {};
    Bitmap bitmap(size);
    if (!WebPDecodeRGBAInto(bytes, count, &bitmap.Row(0)->r, bitmap.pixels.size() * 4, size.x * 4)) return {};
    return bitmap;
}

static std::optional<Bitmap> DecodePng(const uint8_t* bytes, size_t count) {
    png_image image{.version = PNG_IMAGE_VERSION};
    // Frees what libpng holds on each way out, also when the size is refused after the header was
    // read.
    Finally tidy([&] { png_image_free(&image); });
    if (!png_image_begin_read_from_memory(&image, bytes, count)) return {};
    const Vector2Int size(image.width, image.height);
    if (!Bitmap::FitsTexture(size)) return {};
    // Set after the header is read, since that step fills in the file's own format; libpng then
    // converts to four bytes a pixel.
    image.format = PNG_FORMAT_RGBA;
    Bitmap bitmap(size);
    if (!png_image_finish_read(&image, nullptr, bitmap.pixels.data(), 0, nullptr)) return {};
    return bitmap;
}

static std::optional<Bitmap> DecodeJpeg(const uint8_t* bytes, size_t count) {
    std::unique_ptr<void, int (*)(tjhandle)> decoder(tjInitDecompress(), tjDestroy);
    Vector2Int size;
    int sampling = 0, colors = 0;
    if (tjDecompressHeader3(decoder.get(), bytes, count, &size.x, &size.y, &sampling, &colors) ||
        !Bitmap::FitsTexture(size))
        return {};
    Bitmap bitmap(size);
    // A warning leaves the picture that every viewer shows.
    if (tjDecompress2(decoder.get(), bytes, count, &bitmap.Row(0)->r, size.x, 0, size.y, TJPF_RGBA,
                      TJFLAG_LIMITSCANS) &&
        tjGetErrorCode(decoder.get()) == TJERR_FATAL)
        return {};
    return bitmap;
}

// Negative sides become 0 and give no pixels. The count uses this->size, the clamped member, not
// the parameter, and is multiplied as size_t so that it doesn't overflow an int.
Bitmap::Bitmap(Vector2Int size, Color32 fill)
    : size(glm::max(size, 0)), pixels(size_t(this->size.x) * size_t(this->size.y), fill) {}

std::optional<Bitmap> Bitmap::Decode(std::string_view bytes) {
    auto* data = reinterpret_cast<const uint8_t*>(bytes.data());
    std::optional<Bitmap> bitmap;
    // Pictures come from the web too, so each format has a library that is kept safe against damaged ones.
    if (bytes.starts_with("RIFF")) bitmap = DecodeWebp(data, bytes.size());
    else if (bytes.starts_with("\x89PNG")) bitmap = DecodePng(data, bytes.size());
    else if (bytes.starts_with("\xFF\xD8")) bitmap = DecodeJpeg(data, bytes.size());
    if (bitmap) bitmap->FlipRows();
    return bitmap;
}

std::optional<Bitmap> Bitmap::Unpack(std::string_view packed, Vector2Int size) {
    Bitmap bitmap(size);
    const size_t count = bitmap.pixels.size() * sizeof(Color32);
    // Zstandard's error codes are huge numbers, so this one comparison catches both an error and a
    // result that is too short.
    if (ZSTD_decompress(bitmap.pixels.data(), count, packed.data(), packed.size()) != count) return {};
    return bitmap;
}

std::string Bitmap::ToPng() const {
    std::string png;
    auto append = [](void* to, void* bytes, int count) {
        static_cast<std::string*>(to)->append(static_cast<char*>(bytes), size_t(count));
    };
    // PNG rows run from the top down, so writing starts at the last row and steps back with a
    // negative stride.
    if (!pixels.empty()) stbi_write_png_to_func(append, &png, size.x, size.y, 4, Row(size.y - 1), -size.x * 4);
    return png;
}

void Bitmap::FlipRows() {
    std::vector<Color32> spare(size_t(size.x));
    // Rows are swapped from both ends towards the middle: of 5 rows, 0 changes with 4 and 1 with
    // 3, while row 2 stays.
    for (int low = 0, high = size.y - 1; low < high; ++low, --high) {
        std::copy_n(Row(low), size.x, spare.data());
        std::copy_n(Row(high), size.x, Row(low));
        std::copy_n(spare.data(), size.x, Row(high));
    }
}

void Bitmap::Premultiply() {
    for (Color32 *pixel = pixels.data(), *end = pixel + pixels.size(); pixel != end; ++pixel) {
        if (pixel->a == 255) continue;
        // Adding 127 rounds to the nearest: 201 at alpha 128 gives (25728 + 127) / 255 = 101,
        // where plain division would give 100.
        pixel->r = uint8_t((pixel->r * pixel->a + 127) / 255);
        pixel->g = uint8_t((pixel->g * pixel->a + 127) / 255);
        pixel->b = uint8_t((pixel->b * pixel->a + 127) / 255);
    }
}

Bitmap Bitmap::Halved() const {
    Bitmap half(size / 2);
    for (int y = 0; y < half.size.y; ++y) {
        const Color32 *low = Row(2 * y), *high = Row(2 * y + 1);
        for (Color32 *to = half.Row(y), *end = to + half.size.x; to != end; ++to, low += 2, high += 2) {
            // Averages a square of four pixels, and the 2 rounds: 0, 0, 255 and 255 give 512 / 4 =
            // 128.
            to->r = uint8_t((low[0].r + low[1].r + high[0].r + high[1].r + 2) / 4);
            to->g = uint8_t((low[0].g + low[1].g + high[0].g + high[1].g + 2) / 4);
            to->b = uint8_t((low[0].b + low[1].b + high[0].b + high[1].b + 2) / 4);
            to->a = uint8_t((low[0].a + low[1].a + high[0].a + high[1].a + 2) / 4);
        }
    }
    return half;
}

Bitmap Bitmap::Extended(Vector2Int newSize, Vector2Int offset) const {
    Bitmap larger(newSize);
    for (int y = 0; y < newSize.y; ++y) {
        // Rows outside the picture repeat its nearest row. Within a row, the first pixel fills the
        // offset and the last one the rest: a, b at offset 1 in a width of 5 becomes a, a, b, b,
        // b. The picture must not be empty, and offset plus old width must not exceed the new
        // width.
        const Color32* from = Row(Clamp(y - offset.y, 0, size.y - 1));
        Color32* behind = std::copy_n(from, size.x, std::fill_n(larger.Row(y), offset.x, from[0]));
        std::fill(behind, larger.Row(y + 1), from[size.x - 1]);
    }
    return larger;
}

Coverage::Coverage(Vector2Int size, std::span<const uint8_t> alpha) : size(size) {
    // Shared by all calls, so its memory is reused and packed receives just the compressed bytes.
    static std::string room;
    room.resize(ZSTD_compressBound(alpha.size()));
    packed.assign(room, 0, ZSTD_compress(room.data(), room.size(), alpha.data(), alpha.size(), 1));
}

Bitmap Coverage::ToBitmap() const {
    Bitmap bitmap(size);
    std::vector<uint8_t> alpha(bitmap.pixels.size());
    ZSTD_decompress(alpha.data(), alpha.size(), packed.data(), packed.size());
    std::ranges::transform(alpha, bitmap.pixels.begin(), [](uint8_t a) { return Color32(255, 255, 255, a); });
    return bitmap;
}

}
