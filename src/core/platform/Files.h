#pragma once

// Both take a folder that need not exist yet, and ask the nearest one above it that does.
namespace Files {

bool HasWritePermission(const std::filesystem::path& folder);
bool EnoughFreeSpace(uint64_t bytes, const std::filesystem::path& folder);

}
