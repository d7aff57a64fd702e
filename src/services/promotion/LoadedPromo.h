#pragma once

#include "engine/draw/Texture.h"
#include "services/promotion/LoadedBase.h"

// A still picture. It is cached as the bare pixels of a texture, three bytes each, with width and height behind them
// in two bytes each, the low one first: no time goes into decoding when it is shown.
class LoadedPromo : public LoadedBase {
    OBJECT(LoadedPromo, LoadedBase)
public:
    bool Loaded() const override;
    void UnTexture() override;

    Task<> Save(Bitmap picture);
    // The held texture, read first when there is none. Null when it isn't cached, or damaged.
    Task<Ref<Texture>> GetTextureAsync() { return ReadTexture(this); }
    // Of a cache file's bytes; the file of damaged ones is erased.
    Texture* Show(std::string_view bytes);

private:
    static Task<> SaveBytes(Disk::Path path, std::string bytes);
    static Task<Ref<Texture>> ReadTexture(Ref<LoadedPromo> file);

    Owned<Texture> _texture;
};
