/*
 * Walks up from a folder to the first path that exists and asks that one about access or space;
 * when none is found, the answer is no.
 */
#include "core/platform/Files.h"

#include "engine/system/Log.h"

#include <unistd.h>

namespace fs = std::filesystem;

static std::optional<fs::path> NearestExisting(const fs::path& folder) {
    std::error_code ignored;
    for (fs::path path = fs::absolute(folder, ignored);; path = path.parent_path()) {
        if (fs::exists(path, ignored)) return path;
        // The root is its own parent, so the walk would never end without this.
        if (!path.has_relative_path()) break;
    }
    Log::Error(Format("Parent directory not found, path: {0} ", folder.native()));
    return {};
}

bool Files::HasWritePermission(const fs::path& folder) {
    auto existing = NearestExisting(folder);
    std::error_code ignored;
    return existing && fs::is_directory(*existing, ignored) && access(existing->c_str(), W_OK | X_OK) == 0;
}

bool Files::EnoughFreeSpace(uint64_t bytes, const fs::path& folder) {
    auto existing = NearestExisting(folder);
    std::error_code failure;
    // On an error the available space reads as the largest number, which would pass the
    // comparison, so the error is checked as well.
    return existing && fs::space(*existing, failure).available > bytes && !failure;
}
