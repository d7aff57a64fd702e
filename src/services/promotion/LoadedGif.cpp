/*
 * Caches the bytes of a gif unchanged and decodes them when the frames are wanted. ReadFrames gets
 * the bytes through ReadBytes, which waits for the shared gate, and keeps the result in _textures.
 */
#include "services/promotion/LoadedGif.h"

#include "engine/object/Fields.h"

FIELDS(LoadedGif)

static constexpr size_t leastBytes = 100;

// Depends on format: until that is gif, the path is the base class's.
std::string LoadedGif::FileName() const { return format == PromoFormat::gif ? Name + ".gif" : LoadedBase::FileName(); }

Task<> LoadedGif::Save(std::string bytes) {
    if (bytes.size() < leastBytes) return {};
    return SaveBytes(FullPath(), std::move(bytes));
}

Task<> LoadedGif::SaveBytes(Disk::Path path, std::string bytes) {
    const TaskGate::Permit permit = co_await SemaphoreSlim().Enter();
    co_await Write(path, std::move(bytes));
}

Task<std::optional<std::string>> LoadedGif::ReadBytes(Ref<LoadedGif> file) {
    const TaskGate::Permit permit = co_await SemaphoreSlim().Enter();
    // The object may have gone while this waited for its turn.
    if (!file) co_return std::nullopt;
    co_return co_await Read(file);
}

Task<Gif::Frames> LoadedGif::ReadFrames(Ref<LoadedGif> file) {
    if (file->_textures) co_return file->_textures;
    const std::optional<std::string> bytes = co_await ReadBytes(file);
    if (!file) co_return nullptr;
    // Another reader may have set the frames during the wait; those are kept.
    if (bytes && !file->_textures) file->_textures = Gif::Decode(*bytes);
    if (bytes && !file->_textures) file->EraseFile();  // or it would count as cached for good
    co_return file->_textures;
}
