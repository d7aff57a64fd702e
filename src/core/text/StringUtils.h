#pragma once

// All texts are UTF-8.
namespace StringUtils {

// Of Latin and Cyrillic letters.
std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
// The first character only.
std::string Capitalize(std::string_view text);

// For a part of a link; a space is "%20".
std::string EscapeURL(std::string_view text);
// 32 hex digits, of the text followed by the salt. The servers speak it; it protects nothing.
std::string Md5Sum(std::string_view text, std::string_view salt = "");
// Turns each backslash, "u" and four hex digits into its character.
std::string UnicodeToCharacter(std::string_view text);

}
