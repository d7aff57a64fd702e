/*
 * Names the field that decides how far an exception reaches.
 */
#include "ui/fonts/LanguageFontSwapperException.h"

#include "engine/object/Fields.h"

FIELDS(LanguageFontSwapperException, ThisObjectOnly)
