#pragma once

#include <filesystem>
#include <fstream>
#include <sstream>

// Empty for a file that isn't there.
inline std::string ReadFile(const std::filesystem::path& file) {
    std::ostringstream bytes;
    bytes << std::ifstream(file, std::ios::binary).rdbuf();
    return bytes.str();
}

// A game that runs meanwhile never sees half of it.
inline void WriteFile(const std::filesystem::path& file, const std::string& bytes) {
    std::filesystem::path beside = file.string() + ".new";
    if (!(std::ofstream(beside, std::ios::binary) << bytes << std::flush))
        throw std::runtime_error("can't write " + file.string());
    std::filesystem::rename(beside, file);
}
