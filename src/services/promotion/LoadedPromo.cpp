/*
 * Turns a bitmap into cache bytes and back into a texture. Save writes pixels and trailer under
 * the shared gate; ReadTexture reads them under the same gate and lets Show check the size, build
 * the texture and hold it in _texture.
 */
#include "services/promotion/LoadedPromo.h"

#include "core/platform/GCF.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"

FIELDS(LoadedPromo)

static constexpr int leastShownSide = 10, leastSavedSide = 2, largestSide = 0xFFFF;
static constexpr size_t trailerBytes = 4;

static std::string ToCacheBytes(const Bitmap& picture) {
    std::string bytes;
    bytes.reserve(picture.pixels.size() * 3 + trailerBytes);
    for (Color32 pixel : picture.pixels)
        for (uint8_t part : {pixel.r, pixel.g, pixel.b}) bytes += char(part);
    // Width first, then height, low byte first: a side of 300 becomes 44 and 1.
    for (int side : {picture.size.x, picture.size.y})
        for (int part : {side & 255, side >> 8}) bytes += char(part);
    return bytes;
}

// Of a file that is long enough to have one.
static Vector2Int SizeInTrailer(std::string_view bytes) {
    // Reads the low byte at that distance from the end and the high byte after it: 44 and 1 give
    // 44 + 256 * 1 = 300.
    auto number = [&](size_t fromEnd) {
        const size_t place = bytes.size() - fromEnd;
        return int(uint8_t(bytes[place])) + 256 * int(uint8_t(bytes[place + 1]));
    };
    return {number(4), number(2)};
}

bool LoadedPromo::Loaded() const {
    return _texture && _texture->Size().x > leastShownSide && _texture->Size().y > leastShownSide;
}

void LoadedPromo::UnTexture() {
    if (!_texture) return;
    // The early return above limits the collection to when a texture was really let go.
    _texture = nullptr;
    GCF::Collect();
}

Task<> LoadedPromo::Save(Bitmap picture) {
    const auto [least, most] = std::minmax(picture.size.x, picture.size.y);
    // The trailer has two bytes for a side, so 65,535 is the most it can hold.
    if (least < leastSavedSide || most > largestSide) return {};
    Width = picture.size.x;
    Height = picture.size.y;
    return SaveBytes(FullPath(), ToCacheBytes(picture));
}

Task<> LoadedPromo::SaveBytes(Disk::Path path, std::string bytes) {
    const TaskGate::Permit permit = co_await SemaphoreSlim().Enter();
    co_await Write(path, std::move(bytes));
}

// Another reader may have been faster while this one waited for its turn.
Task<Ref<Texture>> LoadedPromo::ReadTexture(Ref<LoadedPromo> file) {
    if (file->Loaded()) co_return file->_texture;
    const TaskGate::Permit permit = co_await SemaphoreSlim().Enter();
    if (!file) co_return nullptr;
    if (file->Loaded()) co_return file->_texture;
    const std::optional<std::string> bytes = co_await Read(file);
    if (!file || !bytes) co_return nullptr;
    co_return file->Show(*bytes);
}

Texture* LoadedPromo::Show(std::string_view bytes) {
    // Fewer than 4 bytes have no trailer to read. They can't pass as whole either, since even a
    // size of 0 by 0 needs 4.
    const Vector2Int size = bytes.size() < trailerBytes ? Vector2Int(0) : SizeInTrailer(bytes);
    // A picture of 200 by 100 must have 200 * 100 * 3 + 4 = 60,004 bytes. The sides are widened to
    // size_t so that the product isn't computed in int.
    const bool isWhole =
        Bitmap::FitsTexture(size) && bytes.size() == size_t(size.x) * size_t(size.y) * 3 + trailerBytes;
    Width = size.x;
    Height = size.y;
    if (!isWhole || std::min(size.x, size.y) < leastShownSide) {
        Log::Warning(Format("Size error in FileLoader.GetTextureAsync name:{0} path:{1} size:{2} width:{3} height:{4}",
                            Name, FullPath().string(), bytes.size(), Width, Height));
        // A whole file that is merely too small to show stays in the cache.
        if (!isWhole) EraseFile();  // or it would count as cached for good
        return nullptr;
    }

    UnTexture();
    _texture = Make<Texture>();
    _texture->SetFilter(Texture::Filter::Point);
    _texture->SetWrap(Texture::Wrap::Clamp);
    // A view without the trailer, still pointing into bytes.
    const std::string_view pixels = bytes.substr(0, bytes.size() - trailerBytes);
    _texture->SetRgb(size, {reinterpret_cast<const uint8_t*>(pixels.data()), pixels.size()});
    return _texture;
}
