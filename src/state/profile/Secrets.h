#pragma once

#include "engine/system/Json.h"

// Passwords, salts and service keys. They stand in no source file and no authored data, but in a JSON object of
// texts: the file that FARM_SECRETS names, else secrets.json beside data/. Never log one, and keep none.
namespace Secrets {

// Empty when it isn't set.
std::string Get(std::string_view name);
// For tests: from now on only what was put counts, and the file doesn't.
void Put(std::string_view name, std::string_view value);
// The stand-in server's: they hide those of the same names, and leave the rest. None takes them away again.
void LayOver(JsonObject secrets);

// A random text that this device made for itself, in the save folder; deleting the preferences leaves it.
// It is made when first asked for, and throws rather than give one that isn't safely stored.
std::string DeviceKey();
bool HasDeviceKey();

}
