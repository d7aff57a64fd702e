/*
 * Wraps Language for short calls: a text by key, the same through Capitalize, and a language's
 * label, which is its code's name except for the two Chinese ones.
 */
#include "core/language/ExLocalization.h"

#include "core/language/Language.h"
#include "core/text/StringUtils.h"

namespace ExLocalization {

std::string Localize(std::string_view key) { return Language::Get(key); }
std::string CapitalLocalize(std::string_view key) { return StringUtils::Capitalize(Localize(key)); }

std::string GetLanguageLabel(LanguageCode code) {
    return code == LanguageCode::ZH ? "S" : code == LanguageCode::TW ? "T" : ToText(code);
}

}
