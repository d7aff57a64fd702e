#pragma once

namespace Engine {

// Keeps other games out of the save folder: of two on one profile, whichever saved last would undo the other's play.
// The system lets go of it with the process, so a crash leaves no lock behind.
class SaveFolderLock {
public:
    // It waits a moment for a game that is just quitting, and then throws. A folder that can't be locked at all is
    // used without.
    SaveFolderLock();
    SaveFolderLock(const SaveFolderLock&) = delete;
    ~SaveFolderLock();

private:
    int descriptor;
};

}
