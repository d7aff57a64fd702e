/*
 * Holds what still and animated pictures share: the check of a file name, the choice of class for
 * a JSON entry, the cache path, and background reading and writing. Create sets just the name, so
 * Deserialize has to follow for type, format and percent. Read and Write don't enter the gate
 * themselves; the derived classes hold a permit from SemaphoreSlim around them.
 */
#include "services/promotion/LoadedBase.h"

#include "core/platform/Files.h"
#include "engine/object/Fields.h"
#include "engine/system/BackgroundDisk.h"
#include "engine/system/Log.h"
#include "services/promotion/LoadedGif.h"
#include "services/promotion/LoadedPromo.h"

FIELDS(LoadedBase)

namespace fs = std::filesystem;

static constexpr uintmax_t brokenFileBytes = 30'000;
static constexpr size_t longestFileCode = 200;  // a file system takes little more

TaskGate& LoadedBase::SemaphoreSlim() {
    static TaskGate fileAccess;
    return fileAccess;
}

Disk::Path LoadedBase::BasePath() { return Disk::SaveFolder() / "Loaded/Zarvo"; }

bool LoadedBase::IsFileCode(std::string_view name) {
    // As uint8_t a character can't be negative, which std::isalnum doesn't allow, and the test for
    // 128 keeps the locale from admitting other letters.
    auto fits = [](uint8_t c) { return c < 128 && (std::isalnum(c) || c == '-' || c == '_' || c == '.'); };
    // "pic-1.a" passes, while "../pic" fails on its first dot and also on the slash.
    return !name.empty() && name.size() <= longestFileCode && name[0] != '.' && std::ranges::all_of(name, fits);
}

Owned<LoadedBase> LoadedBase::Create(const JsonObject& json) {
    const std::string code = json.Get("filecode", "");
    if (!IsFileCode(code)) return nullptr;
    Owned<LoadedBase> file;
    if (json.Get("format", "jpg") == "gif") file = Make<LoadedGif>();
    else file = Make<LoadedPromo>();
    file->Name = code;
    return file;
}

std::string LoadedBase::FileName() const { return Name + ".ra2"; }
std::string LoadedBase::RemoteName() const { return Format("{0}.{1}", Name, format); }

bool LoadedBase::IsLoaded() const {
    if (Loaded()) return true;
    std::error_code failure;
    const uintmax_t size = fs::file_size(FullPath(), failure);
    // The limit itself is still broken: 30,000 bytes fail, 30,001 pass.
    if (!failure) return size > brokenFileBytes;
    // A picture that wasn't cached yet is a normal case, so it isn't logged.
    if (failure == std::errc::no_such_file_or_directory) return false;
    if (Files::HasWritePermission(BasePath())) Log::Error(failure.message());
    else Log::Error("Got no write permisions in directory " + BasePath().string());
    return false;
}

void LoadedBase::Delete() {
    UnTexture();
    EraseFile();
}

void LoadedBase::EraseFile() const {
    std::error_code failure;
    // A file that is already gone is no failure for fs::remove, so deleting twice logs nothing.
    fs::remove(FullPath(), failure);
    if (failure) Log::Error(Format("Can't erase {0}: {1}", FullPath().string(), failure.message()));
}

Task<std::optional<std::string>> LoadedBase::Read(Ref<const LoadedBase> file) {
    if (!file->IsLoaded()) co_return std::nullopt;
    // Name and path are copied because the object may be gone once the read returns; the message
    // below tests it again for the same reason.
    const std::string name = file->Name;
    const Disk::Path path = file->FullPath();
    std::optional<std::string> bytes = co_await BackgroundDisk::Read(path);
    if (!bytes)
        Log::Error(Format("Load error in FileLoader.GetTextureAsync name:{0} path:{1} width:{2} height:{3}", name,
                          path.string(), file ? file->Width : 0, file ? file->Height : 0));
    co_return bytes;
}

// Writing has already logged what failed; this adds what the player could do about it.
Task<> LoadedBase::Write(Disk::Path path, std::string bytes) {
    // Taken before the bytes are moved away, as the check for free space needs it.
    const size_t size = bytes.size();
    if (co_await BackgroundDisk::Write(path, std::move(bytes))) co_return;
    const Disk::Path folder = path.parent_path();
    if (!Files::HasWritePermission(folder)) Log::Error("Got no write permissions in directory " + folder.string());
    else if (!Files::EnoughFreeSpace(size, folder)) Log::Error("Not enough space in directory " + folder.string());
}

JsonObject LoadedBase::Serialize() const {
    return {{"w", Width},
            {"h", Height},
            {"filecode", Name},
            {"active", Active},
            {"percent", Percent},
            {"type", ToText(int(type))},
            {"format", ToText(format)}};
}

void LoadedBase::Deserialize(const JsonObject& json) {
    json.Read("w", Width);
    json.Read("h", Height);
    Active = json.Get<uint8_t>("active", 0);
    Percent = json.Get<uint8_t>("percent", 0);
    const std::string kind = json.Get("type", "");
    // Serialize writes the enum's number as text, so these match icon = 1 and portrait = 2. Other
    // or absent text falls back to lanscape.
    type = kind == "1" ? PromoType::icon : kind == "2" ? PromoType::portrait : PromoType::lanscape;
    // Whatever isn't "gif" is a jpg, the same split by which Create chose the class.
    format = json.Get("format", "") == "gif" ? PromoFormat::gif : PromoFormat::jpg;
}
