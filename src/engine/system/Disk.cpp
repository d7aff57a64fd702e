/*
 * Reads and writes whole files through a descriptor that closes itself, and knows the folders
 * where they lie. Read tries again after a failure, unless the file isn't there. Write fills a
 * second file and renames it over the first only when all its bytes are flushed. Both take the
 * reason of a failure from errno, so nothing that could change it may come before the message.
 */
#include "engine/system/Disk.h"

#include "engine/system/Log.h"

#include <fcntl.h>
#include <unistd.h>

namespace Engine::Disk {

namespace {

class OpenFile {
public:
    // Programs started from here don't inherit the descriptor. The mode counts only for a file
    // that this call creates: its owner alone may read and write it.
    OpenFile(const Path& path, int flags) : descriptor(open(path.c_str(), flags | O_CLOEXEC, 0600)) {}
    OpenFile(const OpenFile&) = delete;
    ~OpenFile() {
        if (descriptor >= 0) close(descriptor);
    }

    std::optional<std::string> ReadAll() const {
        if (descriptor < 0) return {};
        std::string bytes;
        char block[65536];
        // Zero is the end of the file. An interrupted read goes on; after another error the part
        // already read is dropped.
        while (ssize_t count = read(descriptor, block, sizeof block)) {
            if (count > 0) bytes.append(block, size_t(count));
            else if (errno != EINTR) return {};
        }
        return bytes;
    }

    bool WriteAll(std::string_view bytes) const {
        while (descriptor >= 0 && !bytes.empty()) {
            // The system may take fewer bytes than offered, so the rest is offered again.
            if (ssize_t count = write(descriptor, bytes.data(), bytes.size()); count > 0)
                bytes.remove_prefix(size_t(count));
            else if (errno != EINTR) return false;
        }
        return Flush();
    }

    bool Flush() const { return descriptor >= 0 && fsync(descriptor) == 0; }

private:
    int descriptor;
};

Path UsualSaveFolder() {
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data) return Path(data) / "farm-and-town";
    const char* home = std::getenv("HOME");
    return Path(home ? home : ".") / ".local/share/farm-and-town";
}

Path saveFolder = UsualSaveFolder();

}

const Path& ProgramFolder() {
    static const Path folder = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    return folder;
}

const Path& GameFolder() {
    // Two folders up: for a program in game/build/debug this is game.
    static const Path folder = ProgramFolder().parent_path().parent_path();
    return folder;
}

const Path& SaveFolder() { return saveFolder; }
void SetSaveFolder(Path folder) { saveFolder = std::move(folder); }

std::optional<std::string> Read(const Path& file) {
    constexpr int tries = 3;
    for (int tried = 1;; ++tried) {
        const OpenFile opened(file, O_RDONLY);
        if (auto bytes = opened.ReadAll()) return bytes;
        if (errno == ENOENT || errno == ENOTDIR) return {};
        Log::Warning(Format("Can't read {0}: {1}", file.string(), std::strerror(errno)));
        if (tried == tries) return {};
        // Waits 20 milliseconds after the first failure and 40 after the second; the third gives
        // up.
        std::this_thread::sleep_for(std::chrono::milliseconds(20 * tried));
    }
}

bool MayExist(const Path& file) {
    std::error_code unknown;
    // A missing file sets no error, while a folder that can't be searched does, and then the
    // answer is true.
    return exists(file, unknown) || unknown;
}

bool Write(const Path& file, std::string_view bytes) {
    std::error_code ignored;  // opening fails next, and says why
    // Made absolute, since a bare file name has no parent folder to create or flush. The second
    // file lies in the same folder because a rename can't cross file systems.
    Path folder = std::filesystem::absolute(file, ignored).parent_path(), beside = Path(file) += ".new";
    std::filesystem::create_directories(folder, ignored);
    if (OpenFile(beside, O_WRONLY | O_CREAT | O_TRUNC).WriteAll(bytes) &&
        std::rename(beside.c_str(), file.c_str()) == 0) {
        // The new bytes are in place, though a power cut might still bring the old ones back.
        if (const OpenFile opened(folder, O_RDONLY); !opened.Flush())
            Log::Warning(Format("Can't flush the folder of {0}: {1}", file.string(), std::strerror(errno)));
        return true;
    }
    Log::Error(Format("Can't write {0}: {1}", file.string(), std::strerror(errno)));
    std::filesystem::remove(beside, ignored);
    return false;
}

TemporaryFolder::TemporaryFolder() {
    // mkdtemp writes the name that it chose over the six X, so the path is taken only afterwards.
    std::string name = std::filesystem::temp_directory_path() / "farm-XXXXXX";
    if (!mkdtemp(name.data())) throw std::runtime_error(Format("Can't make {0}: {1}", name, std::strerror(errno)));
    path = name;
}

TemporaryFolder::~TemporaryFolder() {
    std::error_code ignored;
    std::filesystem::remove_all(path, ignored);
}

}
