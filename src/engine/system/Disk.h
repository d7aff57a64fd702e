#pragma once

namespace Engine::Disk {

using Path = std::filesystem::path;

// The folder of the program, where the build also puts what it makes; and the one that holds data/.
const Path& ProgramFolder();
const Path& GameFolder();
// Where this player's files go.
const Path& SaveFolder();
void SetSaveFolder(Path folder);

// A failure may be a passing one, so a file that is there is tried a few times.
std::optional<std::string> Read(const Path& file);
// False only when it is certainly not there.
bool MayExist(const Path& file);
// Written beside, flushed, renamed: whatever happens, the file holds its old bytes or the new ones.
// Makes the folders it needs. A failure is logged.
bool Write(const Path& file, std::string_view bytes);

// A new folder that goes with all it holds.
class TemporaryFolder {
public:
    TemporaryFolder();
    TemporaryFolder(const TemporaryFolder&) = delete;
    ~TemporaryFolder();
    const Path& GetPath() const { return path; }

private:
    Path path;
};

}
