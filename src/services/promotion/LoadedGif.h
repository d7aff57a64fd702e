#pragma once

#include "engine/draw/Gif.h"
#include "services/promotion/LoadedBase.h"

// An animated picture, cached as it came.
class LoadedGif : public LoadedBase {
    OBJECT(LoadedGif, LoadedBase)
public:
    std::string FileName() const override;
    bool Loaded() const override { return bool(_textures); }
    // Only from memory: the file stays.
    void Delete() override { _textures = nullptr; }

    Task<> Save(std::string bytes);
    // The bytes.
    Task<std::optional<std::string>> GetTextureAsync() { return ReadBytes(this); }
    // The held frames, read first when there are none. Null when they aren't cached, or damaged.
    Task<Gif::Frames> GetTexturesAsync() { return ReadFrames(this); }

private:
    static Task<> SaveBytes(Disk::Path path, std::string bytes);
    static Task<std::optional<std::string>> ReadBytes(Ref<LoadedGif> file);
    static Task<Gif::Frames> ReadFrames(Ref<LoadedGif> file);

    Gif::Frames _textures;
};
