#include "state/profile/Secrets.h"

#include "engine/system/Disk.h"
#include "state/profile/Base64.h"

#include <unistd.h>

static JsonObject putSecrets = nullptr, laidOverSecrets = nullptr;

static Disk::Path DeviceKeyFile() { return Disk::SaveFolder() / "device-key"; }

// A file that can't be used is not the same as none: with none, saves would go on under another password.
static JsonObject ReadSecrets() {
    const char* named = std::getenv("FARM_SECRETS");
    Disk::Path file = named ? named : Disk::GameFolder() / "secrets.json";
    if (!named && !Disk::MayExist(file)) return nullptr;
    JsonObject secrets = JsonObject::FromJson(Disk::Read(file).value_or(""));
    if (!secrets) throw std::runtime_error(Format("{0} is missing, or no JSON object", file.string()));
    return secrets;
}

// Not from the game's random numbers, which can be seeded and guessed.
static std::string MakeKey() {
    char bytes[24];
    if (getentropy(bytes, sizeof bytes) != 0) throw std::runtime_error("The system gives no random bytes");
    return Base64::Encode({bytes, sizeof bytes});
}

std::string Secrets::Get(std::string_view name) {
    return (laidOverSecrets.Has(name) ? laidOverSecrets : putSecrets ? putSecrets : ReadSecrets()).Get(name, "");
}

void Secrets::LayOver(JsonObject secrets) { laidOverSecrets = std::move(secrets); }

void Secrets::Put(std::string_view name, std::string_view value) {
    if (!putSecrets) putSecrets = JsonObject();
    putSecrets.Set(name, value);
}

bool Secrets::HasDeviceKey() { return Disk::MayExist(DeviceKeyFile()); }

std::string Secrets::DeviceKey() {
    // One that is there is never replaced, however it looks: saves may depend on it.
    if (!HasDeviceKey()) Disk::Write(DeviceKeyFile(), MakeKey());
    std::string key(Trim(Disk::Read(DeviceKeyFile()).value_or("")));
    if (key.empty()) throw std::runtime_error(Format("Can't use {0}", DeviceKeyFile().string()));
    return key;
}
