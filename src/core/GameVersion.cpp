/*
 * Reads a version from text and writes it back as two numbers with a dot between.
 */
#include "core/GameVersion.h"

#include "engine/object/DataReader.h"

GameVersion GameVersion::Parse(std::string_view text) {
    text = Trim(text);
    GameVersion version;
    auto [next, error] = std::from_chars(text.begin(), text.end(), version.Major);
    // Minor is read only after a number and a dot: "7" gives 7.0, and "1.10.3" gives 1.10 with the
    // rest ignored.
    if (error == std::errc{} && next != text.end() && *next == '.')
        std::from_chars(next + 1, text.end(), version.Minor);
    return version;
}

std::string ToText(GameVersion version) { return Format("{0}.{1}", version.Major, version.Minor); }

// As a number, 1.10 would be 1.1.
void GameVersion::ReadData(const JsonValue& json, DataReader& reader) {
    if (reader.Expect(json.IsText(), json, "a version in quotes")) *this = Parse(json.AsText());
}
