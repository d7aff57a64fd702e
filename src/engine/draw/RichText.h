#pragma once

#include "engine/system/Math.h"

namespace Engine {

// A text with its tags taken out. What is no known tag stays as it is written. It keeps its memory.
class RichText {
public:
    void Read(std::string_view text, bool withTags);

    std::string_view Plain() const { return plain; }
    // At a byte of the plain text; none outside all colour tags.
    std::optional<Color> ColorAt(size_t byte) const;

private:
    struct Change {
        size_t byte;
        std::optional<Color> color;
    };

    bool TakeTag(std::string_view tag);

    std::string plain;
    std::vector<Change> changes;
    std::vector<Color> open;
};

}
