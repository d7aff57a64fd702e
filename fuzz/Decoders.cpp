// Everything that decodes bytes from outside: from servers, other applications' files and the caches.
// libFuzzer changes samples of them, and the first bytes tell who gets each. README.md tells how to run it.
#include "engine/draw/Gif.h"
#include "engine/system/Json.h"
#include "services/promotion/BannerRouter.h"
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

// The list of promoted games, which is also kept in the preferences, is the richest document that a server sends.
static void DecodeDocument(std::string_view text) {
    const std::optional<JsonValue> document = JsonValue::FromJson(text);
    if (!document) return;
    // Bytes that are no UTF-8 are mended by the first writing, which may make one member of two.
    const std::string mended = JsonValue::FromJson(document->ToJson()).value().ToJson();
    Require(JsonValue::FromJson(mended).value().ToJson() == mended);

    const auto router = Make<BannerRouter>();
    router->Deserialize(document->AsObject());
    router->Deserialize(document->AsObject());
    for (const GamePromo* game : router->Games()) Require(bool(JsonValue::FromJson(game->Serialize().ToJson())));
}

extern "C" int LLVMFuzzerTestOneInput(const char* data, size_t count) {
    const std::string_view bytes(data, count);
    if (bytes.starts_with("GIF")) Gif::Decode(bytes);
    else if (bytes.starts_with("PK")) DecodeArchive(bytes);
    else if (bytes.starts_with("UEs")) DecodeArchive(Base64::Decode(bytes).value_or(""));
    else if (bytes.starts_with("{") || bytes.starts_with("[")) DecodeDocument(bytes);
    else Bitmap::Decode(bytes);
    return 0;
}
