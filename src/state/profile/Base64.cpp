/*
 * Turns bytes into Base64 text and back, passing the input through a small bit buffer. Both
 * directions share one alphabet, from which the decoder builds its reverse table at compile time.
 */
#include "state/profile/Base64.h"

static constexpr std::string_view alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

std::string Base64::Encode(std::string_view bytes) {
    // Prefilled with the padding: 4 bytes give 8 characters, the last two of which stay '='.
    std::string text((bytes.size() + 2) / 3 * 4, '=');
    char* out = text.data();
    uint32_t bits = 0;
    int held = 0;
    for (uint8_t byte : bytes) {
        bits = bits << 8 | byte;
        for (held += 8; held >= 6;) *out++ = alphabet[bits >> (held -= 6) & 63];
    }
    if (held > 0) *out = alphabet[bits << (6 - held) & 63];
    return text;
}

std::optional<std::string> Base64::Decode(std::string_view text) {
    static constexpr auto digits = [] {
        std::array<int8_t, 256> table;
        table.fill(-1);
        for (size_t i = 0; i < alphabet.size(); ++i) table[uint8_t(alphabet[i])] = int8_t(i);
        return table;
    }();

    std::string bytes;
    bytes.reserve(text.size() / 4 * 3);
    uint32_t bits = 0;
    int held = 0;
    // Only trailing padding is cut, so a '=' further in is refused. When nothing else is there,
    // npos + 1 is 0 and no byte comes out.
    for (uint8_t character : text.substr(0, text.find_last_not_of("= \t\r\n") + 1)) {
        if (digits[character] < 0) {
            if (std::isspace(character)) continue;
            return {};
        }
        bits = bits << 6 | uint32_t(digits[character]);
        if ((held += 6) >= 8) bytes += char(bits >> (held -= 8));
    }
    if (held == 6) return {};  // a lone digit is no byte
    return bytes;
}
