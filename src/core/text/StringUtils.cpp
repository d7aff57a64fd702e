/*
 * Converts texts between cases and encodings. The case functions share a table of alphabets and a
 * loop that decodes each character, maps it and encodes it again. UnicodeToCharacter copies bytes
 * until it meets an escape, and joins two escapes that form a surrogate pair.
 */
#include "core/text/StringUtils.h"

#include "engine/system/Strings.h"
#include "engine/web/WebForm.h"

#include <nettle/base16.h>
#include <nettle/md5.h>

namespace StringUtils {

namespace {

// Runs of capitals whose small letters lie at one distance.
struct Alphabet {
    char32_t first, last, toSmall;
};
// The Latin run is split because the multiplication sign lies between Ö and Ø, and it has no small
// form.
constexpr Alphabet alphabets[] = {
    {U'A', U'Z', 32}, {U'À', U'Ö', 32}, {U'Ø', U'Þ', 32}, {U'Ѐ', U'Џ', 80}, {U'А', U'Я', 32}};

char32_t Small(char32_t c) {
    for (auto [first, last, toSmall] : alphabets)
        if (c >= first && c <= last) return c + toSmall;
    return c;
}

char32_t Capital(char32_t c) {
    for (auto [first, last, toSmall] : alphabets)
        if (c >= first + toSmall && c <= last + toSmall) return c - toSmall;
    return c;
}

std::string MapCharacters(std::string_view text, char32_t (*change)(char32_t)) {
    std::string changed;
    for (size_t i = 0; i < text.size();) AppendCharacter(changed, change(NextCharacter(text, i)));
    return changed;
}

constexpr size_t escapeLength = 6;

std::optional<char32_t> EscapeAt(std::string_view text, size_t position) {
    // Near the end this is a shorter piece, which the length check turns away. The position may
    // equal the size, but not exceed it.
    std::string_view escape = text.substr(position, escapeLength);
    if (escape.size() < escapeLength || !(escape.starts_with("\\u") || escape.starts_with("\\U"))) return {};
    uint16_t code = 0;
    // Parsing stops at the first character that is no hex digit, so an end that falls short means
    // a broken escape. Four digits always fit into 16 bits.
    if (std::from_chars(escape.begin() + 2, escape.end(), code, 16).ptr != escape.end()) return {};
    return code;
}

bool IsHighSurrogate(char32_t code) { return (code & 0xFC00) == 0xD800; }
bool IsLowSurrogate(char32_t code) { return (code & 0xFC00) == 0xDC00; }

}

std::string ToLower(std::string_view text) { return MapCharacters(text, Small); }
std::string ToUpper(std::string_view text) { return MapCharacters(text, Capital); }

std::string Capitalize(std::string_view text) {
    size_t rest = 0;
    // Moves rest past the first character, which may take several bytes.
    if (!text.empty()) NextCharacter(text, rest);
    return ToUpper(text.substr(0, rest)).append(text.substr(rest));
}

std::string EscapeURL(std::string_view text) { return WebForm::Escape(std::string(text)); }

std::string Md5Sum(std::string_view text, std::string_view salt) {
    std::string salted = std::string(text).append(salt), hex(MD5_DIGEST_SIZE * 2, '0');
    uint8_t digest[MD5_DIGEST_SIZE];
    md5_ctx context;
    md5_init(&context);
    md5_update(&context, salted.size(), reinterpret_cast<const uint8_t*>(salted.data()));
    md5_digest(&context, sizeof digest, digest);
    base16_encode_update(hex.data(), sizeof digest, digest);
    return hex;
}

std::string UnicodeToCharacter(std::string_view text) {
    std::string plain;
    for (size_t i = 0; i < text.size();) {
        auto code = EscapeAt(text, i);
        if (!code) {
            plain += text[i++];
            continue;
        }
        i += escapeLength;
        if (auto low = EscapeAt(text, i); low && IsHighSurrogate(*code) && IsLowSurrogate(*low)) {
            // Each half carries 10 bits: D83D and DE00 give 0x3D and 0x200, together 0xF600, and
            // with 0x10000 added 0x1F600.
            AppendCharacter(plain, 0x10000 + ((*code & 0x3FF) << 10 | (*low & 0x3FF)));
            i += escapeLength;
        } else {
            // Half a pair alone is no character, so the replacement character stands in for it.
            // The escape that follows isn't used up and gets its own turn.
            AppendCharacter(plain, IsHighSurrogate(*code) || IsLowSurrogate(*code) ? 0xFFFD : *code);
        }
    }
    return plain;
}

}
