/*
 * Keeps a picture's pixels in memory and builds its OpenGL storage from them when Bind finds none.
 * New pixels or a changed filter or wrap only free that storage, and the next Bind builds it
 * again. DropUnused reaches FreeIfUnused through an event; it goes by the drawn flag, which
 * BindStorage sets. Allocate leaves the new texture bound, and Upload and the mipmap call work on
 * what is bound, so their order in Bind matters.
 */
#include "engine/draw/Texture.h"

#include "engine/draw/PictureEntry.h"
#include "engine/object/Assets.h"
#include "engine/object/Fields.h"
#include "engine/system/AppWindow.h"

#include <GLES3/gl3.h>

namespace Engine {

FIELDS(Texture)

// Every texture is an array of pages to the card, so that one shader serves them all.
static constexpr GLenum target = GL_TEXTURE_2D_ARRAY;

static Event<> onDropUnused;

Texture::Texture(Vector2Int size) : bitmap(glm::max(size, 1), Color32()) {}
Texture::Texture(Bitmap bitmap) { SetPixels(std::move(bitmap)); }

Texture* Texture::FindAsset(std::string_view name) {
    static NameMap<Ref<Texture>> known;
    const PictureEntry* entry = PictureEntry::Find(name);
    if (!entry) return nullptr;
    // The map only refers to the texture, which Assets owns; once that is destroyed, the next call
    // makes it again.
    Ref<Texture>& texture = known[entry->name];
    if (!texture) {
        texture = &Assets::Keep(Make<Texture>(entry->ReadPixels()));
        texture->SetName(name);
        texture->SetWrap(Wrap::Repeat);
    }
    return texture;
}

void Texture::DropUnused() { onDropUnused(); }

void Texture::FreeIfUnused() {
    // Reading the flag also clears it: a texture bound once outlives the next DropUnused and is
    // freed by the one after.
    if (!std::exchange(drawn, false)) FreeStorage();
}

void Texture::SetFilter(Filter value) {
    // The card learns of filter and wrap only in Allocate, so a real change needs new storage.
    if (std::exchange(filter, value) != value) FreeStorage();
}

void Texture::SetWrap(Wrap value) {
    if (std::exchange(wrap, value) != value) FreeStorage();
}

void Texture::SetPixels(Bitmap value) {
    bitmap = value.pixels.empty() ? Bitmap({1, 1}) : std::move(value);
    FreeStorage();
}

bool Texture::SetRgb(Vector2Int size, std::span<const uint8_t> bytes) {
    // Widened before multiplying, so that large sides don't overflow an int. A picture of 2 by 3
    // needs 18 bytes.
    if (size.x <= 0 || size.y <= 0 || bytes.size() != size_t(size.x) * size_t(size.y) * 3) return false;
    Bitmap filled(size);
    for (const uint8_t* from = bytes.data(); Color32 & pixel : filled.pixels) {
        pixel = {from[0], from[1], from[2], 255};
        from += 3;
    }
    SetPixels(std::move(filled));
    return true;
}

bool Texture::Load(std::string_view bytes) {
    std::optional<Bitmap> decoded = Bitmap::Decode(bytes);
    if (decoded) SetPixels(std::move(*decoded));
    return decoded.has_value();
}

void Texture::Bind() {
    if (BindStorage()) return;
    Bitmap premultiplied = bitmap;
    premultiplied.Premultiply();
    // What comes from outside may be larger than this card's textures.
    auto longerSide = [&] { return std::max(premultiplied.size.x, premultiplied.size.y); };
    GLint largest = INT_MAX;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &largest);
    // Each round makes both sides even and halves them: with a limit of 4096, 5000 by 3 becomes
    // 5000 by 4, then 2500 by 2. Only the copy shrinks, so Size stays the same.
    while (longerSide() > largest)
        premultiplied = premultiplied.Extended((premultiplied.size + 1) / 2 * 2, Vector2Int(0)).Halved();
    // What repeats is a ground, and is seen from far away too.
    int levels = wrap == Wrap::Repeat ? int(std::bit_width(unsigned(longerSide()))) : 1;
    // A longer side of 256 gives 9 levels, from 256 down to 1.
    Allocate(premultiplied.size, 1, levels);
    Upload(premultiplied, {0, 0}, 0, 0);
    // The smaller levels are computed from level 0, which must be uploaded by now.
    if (levels > 1) glGenerateMipmap(target);
    onDropUnused.AddOnce<&Texture::FreeIfUnused>(this);  // the sheet lets go of its pages by itself
}

void Texture::Allocate(Vector2Int size, int pages, int levels) {
    FreeStorage();
    glGenTextures(1, &storage);
    AppWindow::OnClosing.AddOnce<&Texture::FreeStorage>(this);
    BindStorage();
    glTexStorage3D(target, levels, GL_RGBA8, size.x, size.y, pages);
    GLint near = filter == Filter::Smooth ? GL_LINEAR : GL_NEAREST;
    glTexParameteri(target, GL_TEXTURE_MAG_FILTER, near);
    // A Point texture reads level 0 alone, even when it has more.
    glTexParameteri(target, GL_TEXTURE_MIN_FILTER, near == GL_LINEAR && levels > 1 ? GL_LINEAR_MIPMAP_NEAREST : near);
    for (GLenum axis : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
        glTexParameteri(target, axis, wrap == Wrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE);
}

bool Texture::BindStorage() {
    drawn = true;
    if (storage) glBindTexture(target, storage);
    return storage;
}

void Texture::Upload(const Bitmap& premultiplied, Vector2Int place, int page, int level) {
    glTexSubImage3D(target, level, place.x, place.y, page, premultiplied.size.x, premultiplied.size.y, 1, GL_RGBA,
                    GL_UNSIGNED_BYTE, premultiplied.pixels.data());
}

void Texture::FreeStorage() {
    if (storage) glDeleteTextures(1, &storage);
    // Zero tells BindStorage that there is nothing to bind, and makes a second call do nothing.
    storage = 0;
}

}
