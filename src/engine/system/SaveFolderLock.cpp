/*
 * Holds an exclusive flock on a file in the save folder for as long as the object lives.
 */
#include "engine/system/SaveFolderLock.h"

#include "engine/system/Disk.h"
#include "engine/system/Strings.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

namespace Engine {

static int OpenLockFile() {
    std::error_code ignored;  // the first save fails too, and says why
    create_directories(Disk::SaveFolder(), ignored);
    return open((Disk::SaveFolder() / "lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
}

SaveFolderLock::SaveFolderLock() : descriptor(OpenLockFile()) {
    constexpr std::chrono::milliseconds patience(2000), pause(50);
    // Tries every 50 ms and gives up after 40 pauses. Any other error, such as a failed open, ends
    // the loop without a lock.
    for (auto waited = pause; flock(descriptor, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK; waited += pause) {
        if (waited > patience) {
            // The destructor doesn't run when the constructor throws.
            close(descriptor);
            throw std::runtime_error(
                Format("The game is already running with the saves in {0}", Disk::SaveFolder().string()));
        }
        std::this_thread::sleep_for(pause);
    }
}

SaveFolderLock::~SaveFolderLock() {
    if (descriptor >= 0) close(descriptor);
}

}
