/*
 * Text helpers for trimming, splitting, filling patterns and converting UTF-8. Trim and Split
 * return views into the text they were given, so that text must outlive them.
 */
#include "engine/system/Strings.h"

namespace Engine {

std::string_view Trim(std::string_view text) {
    constexpr std::string_view blanks = " \t\r\n";
    size_t first = text.find_first_not_of(blanks);
    if (first == text.npos) return {};
    return text.substr(first, text.find_last_not_of(blanks) - first + 1);
}

bool EqualIgnoringCase(std::string_view a, std::string_view b) {
    // Only ASCII letters are folded; other bytes must match exactly.
    auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; };
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), [&](char x, char y) { return lower(x) == lower(y); });
}

std::vector<std::string_view> Split(std::string_view text, char separator) {
    std::vector<std::string_view> parts;
    while (true) {
        size_t end = text.find(separator);
        parts.push_back(text.substr(0, end));
        // Empty parts are kept: "a,,b" gives three, and an empty text gives one.
        if (end == text.npos) return parts;
        text.remove_prefix(end + 1);
    }
}

std::string FormatTexts(std::string_view pattern, std::span<const std::string> values) {
    std::string text;
    for (size_t i = 0; i < pattern.size(); ++i) {
        size_t close = pattern[i] == '{' ? pattern.find('}', i) : pattern.npos;
        auto index = close == pattern.npos ? std::nullopt : ParseNumber<size_t>(pattern.substr(i + 1, close - i - 1));
        // Braces without a known index stay as they are. A value put in is not searched for braces
        // itself.
        if (index && *index < values.size()) {
            text += values[*index];
            i = close;
        } else {
            text += pattern[i];
        }
    }
    return text;
}

char32_t NextCharacter(std::string_view text, size_t& position) {
    // Reads past the end give 0, which is no continuation byte, so a sequence cut short counts as
    // broken.
    auto byte = [&](size_t i) { return i < text.size() ? uint8_t(text[i]) : 0; };
    uint8_t first = byte(position);
    if (first < 0x80) return ++position, first;
    int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
    // Keeps the payload bits of the first byte: E2 82 AC starts with 2, then 0x82, then 0x20AC.
    char32_t character = first & (0x3F >> more);
    for (int i = 1; i <= more; ++i) {
        uint8_t next = byte(position + size_t(i));
        // A broken sequence skips one byte only, so reading resumes at the next. The position
        // moves on in every case, which lets callers loop.
        if ((next & 0xC0) != 0x80) return ++position, 0xFFFD;
        character = character << 6 | (next & 0x3F);
    }
    constexpr char32_t least[] = {0, 0x80, 0x800, 0x10000};
    // Also rejects forms longer than needed, such as C0 80, surrogates, and values beyond Unicode.
    bool valid = first >= 0xC0 && first < 0xF8 && character >= least[more] && character <= 0x10FFFF &&
                 (character < 0xD800 || character > 0xDFFF);
    if (!valid) return ++position, 0xFFFD;
    position += size_t(more) + 1;
    return character;
}

// The reverse of NextCharacter, six bits to each following byte; the caller must pass a valid
// character, as nothing is checked.
void AppendCharacter(std::string& text, char32_t c) {
    if (c < 0x80) text += char(c);
    else if (c < 0x800) (text += char(0xC0 | c >> 6)) += char(0x80 | (c & 0x3F));
    else if (c < 0x10000) ((text += char(0xE0 | c >> 12)) += char(0x80 | (c >> 6 & 0x3F))) += char(0x80 | (c & 0x3F));
    else
        (((text += char(0xF0 | c >> 18)) += char(0x80 | (c >> 12 & 0x3F))) += char(0x80 | (c >> 6 & 0x3F))) +=
            char(0x80 | (c & 0x3F));
}

}
