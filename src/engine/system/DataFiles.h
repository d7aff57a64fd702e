#pragma once

#include "engine/system/Json.h"

// The authored files, by their paths below data/.
namespace Engine::DataFiles {

bool Exists(std::string_view path);
// A missing or broken file is logged, once, and gives null.
JsonValue Read(std::string_view path);
// The paths of all JSON files in and below a folder, sorted.
std::vector<std::string> List(std::string_view folder);

// Lays a file over those on the disk.
void Put(std::string_view path, std::string text);
// Takes a folder or a file of the disk out of sight; "" is all of them.
void Hide(std::string_view path);

}
