// Everything that decodes bytes from outside: from servers, other applications' files and the caches.
// libFuzzer changes samples of them, and the first bytes tell who gets each. docs/services.md tells how to run it.
#include "engine/draw/Gif.h"
#include "engine/system/Disk.h"
#include "online/remote/Profile.h"
#include "online/social/SocialData.h"
#include "services/promotion/BannerRouter.h"
#include "services/promotion/LoadedPromo.h"
#include "state/profile/Base64.h"
#include "state/profile/ZipFile.h"

static void Require(bool holds) {
    if (!holds) __builtin_trap();
}

static void DecodeArchive(std::string_view bytes) {
    try {
        ZipFile::Read(bytes, "password");
    } catch (const std::runtime_error&) {
    }
}

// Whatever record a server's document is, each reader gets it.
static void DecodeDocument(std::string_view text) {
    const std::optional<JsonValue> document = JsonValue::FromJson(text);
    if (!document) return;
    // Bytes that are no UTF-8 are mended by the first writing, which may make one member of two.
    const std::string mended = JsonValue::FromJson(document->ToJson()).value().ToJson();
    Require(JsonValue::FromJson(mended).value().ToJson() == mended);

    const JsonObject record = document->AsObject();
    const auto router = Make<BannerRouter>();
    router->Deserialize(record);
    router->Deserialize(record);
    for (const GamePromo* game : router->Games()) Require(bool(JsonValue::FromJson(game->Serialize().ToJson())));

    const Profile profile(record);
    Require(bool(profile.LastSave()) == (profile.SaveCount() > 0));
    const std::string person = SocialData(record).Serialize().ToJson();
    Require(SocialData(JsonObject::FromJson(person)).Serialize().ToJson() == person);
}

extern "C" int LLVMFuzzerInitialize(int*, char***) {
    static const Disk::TemporaryFolder saves;  // the player's own caches are not for this
    Disk::SetSaveFolder(saves.GetPath());
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const char* data, size_t count) {
    constexpr std::string_view pixels = "ra2:";  // the files themselves have no beginning of their own
    const std::string_view bytes(data, count);
    if (bytes.starts_with("GIF")) Gif::Decode(bytes);
    else if (bytes.starts_with("PK")) DecodeArchive(bytes);
    else if (bytes.starts_with("UEs")) DecodeArchive(Base64::Decode(bytes).value_or(""));
    else if (bytes.starts_with(pixels)) Make<LoadedPromo>()->Show(bytes.substr(pixels.size()));
    else if (bytes.starts_with("{") || bytes.starts_with("[")) DecodeDocument(bytes);
    else Bitmap::Decode(bytes);
    FreeDestroyed();  // or each input would look like a leak, which takes far longer to search for than to decode
    return 0;
}
