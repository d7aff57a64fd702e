#pragma once

#include "engine/object/Task.h"
#include "engine/system/Disk.h"

// Disk::Read and Disk::Write off the main thread, one after the other in the order of the calls.
namespace Engine::BackgroundDisk {

Task<std::optional<std::string>> Read(Disk::Path file);
Task<bool> Write(Disk::Path file, std::string bytes);
// Returns when all that was asked for is done. Quitting calls it.
void Finish();

}
