/*
 * Appends a line for each call to a log in the save folder: Unix seconds, the call's name, then
 * its arguments.
 */
#include "services/StandInLog.h"

#include "engine/system/Clock.h"
#include "engine/system/Disk.h"
#include "engine/system/Log.h"

#include <fstream>

// The arguments go as JSON, so that whatever they hold stays on its line.
void StandInLog::Note(std::string_view call, std::initializer_list<JsonValue> arguments) {
    std::string line = Format("{0} {1}", int64_t(Clock::UnixNow()), call);
    for (const JsonValue& argument : arguments) line += ' ' + argument.ToJson();

    namespace fs = std::filesystem;
    const Disk::Path file = Disk::SaveFolder() / fileName;
    std::error_code failure;
    // The size can't be read before the file exists. Creating the folder then clears failure, so
    // the write below still goes ahead.
    if (const auto size = fs::file_size(file, failure); failure) fs::create_directories(Disk::SaveFolder(), failure);
    else if (size >= FullBytes) fs::rename(file, Disk::Path(file) += ".old", failure);

    const bool written = !failure && std::ofstream(file, std::ios::app) << line << std::endl;
    // The flag is set by the first failure, so one log object warns once.
    if (!written && !std::exchange(toldOfFailure, true)) Log::Warning(Format("Can't write {0}", file.string()));
}
