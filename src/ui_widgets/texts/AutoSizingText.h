#pragma once

#include "engine/ui/Text.h"

// One line that is scaled down until it fits its frame.
class AutoSizingText : public Text {
    OBJECT(AutoSizingText, Text)
public:
    void SetText(std::string_view value) override;
};
