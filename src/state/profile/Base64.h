#pragma once

namespace Base64 {

std::string Encode(std::string_view bytes);
// Blanks and line breaks are passed over; nothing for any other text that is no Base64.
std::optional<std::string> Decode(std::string_view text);

}
