/*
 * Declares shortcuts for texts by key and for language labels.
 */
#pragma once

#include "core/language/LanguageCode.h"

namespace ExLocalization {

std::string Localize(std::string_view key);
std::string CapitalLocalize(std::string_view key);
std::string GetLanguageLabel(LanguageCode code);

}
