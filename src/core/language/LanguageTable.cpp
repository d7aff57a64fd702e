/*
 * Merges all files of one language into a single map from lower-case key to text. FilesOf also
 * tells Language whether a language is available.
 */
#include "core/language/LanguageTable.h"

#include "core/text/StringUtils.h"
#include "engine/object/DataReader.h"
#include "engine/system/DataFiles.h"
#include "engine/system/Log.h"

std::vector<std::string> LanguageTable::FilesOf(LanguageCode code) {
    return DataFiles::List("languages/" + StringUtils::ToLower(ToText(code)));
}

LanguageTable::LanguageTable(LanguageCode code) {
    std::vector<std::string> files = FilesOf(code);
    if (files.empty()) Log::Error(Format("There are no texts of the language {0}", code));
    DataReader reader;
    for (const std::string& file : files) {
        JsonValue json = DataFiles::Read(file);
        // A file that can't be used is skipped, and the others still load.
        if (json.IsNull() || !reader.Expect(json.IsObject(), json, "keys with their texts")) continue;
        // All files share the map, so a key that comes again, even in another case, replaces the
        // earlier text.
        for (const auto& [key, text] : json.AsObject())
            if (reader.Expect(text.IsText(), text, "a text")) texts[StringUtils::ToLower(key)] = text.AsText();
    }
}

const std::string* LanguageTable::Find(const std::string& key) const {
    // Expects the key in lower case already, as the callers in Language pass it.
    auto found = texts.find(key);
    return found == texts.end() ? nullptr : &found->second;
}
