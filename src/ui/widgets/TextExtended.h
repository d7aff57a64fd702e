#pragma once

#include "engine/ui/Text.h"

// The game's own kind of text; so far it is the toolkit's.
class TextExtended : public Text {
    OBJECT(TextExtended, Text)
};
