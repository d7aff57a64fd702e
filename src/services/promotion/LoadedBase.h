#pragma once

#include "engine/object/Enum.h"
#include "engine/object/Owned.h"
#include "engine/object/TaskGate.h"
#include "engine/object/Type.h"
#include "engine/system/Disk.h"
#include "engine/system/Json.h"

enum class PromoFormat : uint8_t { None, jpg, gif };
ENUM(PromoFormat, None, jpg, gif)
enum class PromoType : uint8_t { lanscape, icon, portrait };
ENUM(PromoType, lanscape, icon, portrait)

// One picture of a promoted game, kept in a cache on the device.
class LoadedBase : public Object {
    OBJECT(LoadedBase, Object)
public:
    // One cache file is read or written at a time.
    static TaskGate& SemaphoreSlim();
    static Disk::Path BasePath();
    // The name comes from a server, and becomes that of a file: it must not lead out of the cache.
    static bool IsFileCode(std::string_view name);
    // Null for what has no usable name.
    static Owned<LoadedBase> Create(const JsonObject& json);

    uint8_t Percent = 0, Active = 0;
    std::string Name;
    int64_t LastShowTime = 0;
    int Width = 0, Height = 0;
    PromoFormat format = PromoFormat::None;
    PromoType type = PromoType::lanscape;

    virtual std::string FileName() const;
    virtual std::string RemoteName() const;
    Disk::Path FullPath() const { return BasePath() / FileName(); }

    // In memory.
    virtual bool Loaded() const { return false; }
    // That, or in the cache. A small file is taken for a broken one.
    bool IsLoaded() const;
    virtual void Delete();
    virtual void UnTexture() {}

    JsonObject Serialize() const;
    void Deserialize(const JsonObject& json);

protected:
    // Nothing when it isn't cached, or can't be read.
    static Task<std::optional<std::string>> Read(Ref<const LoadedBase> file);
    static Task<> Write(Disk::Path path, std::string bytes);
    void EraseFile() const;
};
