/*
 * Lets the data asset set the language to fall back on.
 */
#include "core/language/LocalizationSettings.h"

#include "engine/object/Fields.h"

FIELDS(LocalizationSettings, DefaultLanguage)
