#pragma once

#include "core/language/LanguageCode.h"

// The texts of one language: all files of data/languages/CODE/, each an object of keys and texts, merged.
class LanguageTable {
public:
    static std::vector<std::string> FilesOf(LanguageCode code);

    LanguageTable() = default;
    explicit LanguageTable(LanguageCode code);

    // The key is in lower case. Null when it is missing.
    const std::string* Find(const std::string& key) const;

private:
    std::unordered_map<std::string, std::string> texts;
};
