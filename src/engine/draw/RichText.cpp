/*
 * Splits a text with tags into plain text and a list of colour changes. Read() offers each
 * possible tag to TakeTag(), which keeps nested colours on a stack and notes the new colour at the
 * current length of the plain text. That length never falls during a reading, so the changes are
 * sorted and ColorAt() can use a binary search.
 */
#include "engine/draw/RichText.h"

#include "engine/system/Strings.h"

namespace Engine {

static std::optional<Color> ColorNamed(std::string_view name) {
    static constexpr std::pair<std::string_view, std::string_view> named[] = {
        {"black", "#000000"}, {"white", "#ffffff"},  {"grey", "#808080"},   {"red", "#ff0000"},   {"green", "#008000"},
        {"blue", "#0000ff"},  {"yellow", "#ffff00"}, {"orange", "#ffa500"}, {"brown", "#a52a2a"},
    };
    if (name.size() > 2 && name.front() == '"' && name.back() == '"') name = name.substr(1, name.size() - 2);
    for (auto [known, code] : named)
        if (EqualIgnoringCase(known, name)) return Color::FromText(code);
    return Color::FromText(name);
}

void RichText::Read(std::string_view text, bool withTags) {
    plain.clear();
    changes.clear();
    open.clear();
    for (size_t i = 0; i < text.size(); ++i) {
        // A second opening bracket before the closing one makes the first plain text.
        size_t end = withTags && text[i] == '<' ? text.find_first_of("<>", i + 1) : text.npos;
        if (end != text.npos && text[end] == '>' && TakeTag(text.substr(i + 1, end - i - 1))) i = end;
        else if (text[i] != '\r') plain += text[i] == '\t' ? ' ' : text[i];
    }
}

bool RichText::TakeTag(std::string_view tag) {
    constexpr std::string_view opening = "color=";
    if (tag == "b" || tag == "/b" || tag == "i" || tag == "/i") return true;
    if (tag == "/color" && !open.empty()) open.pop_back();
    else if (auto color = tag.starts_with(opening) ? ColorNamed(tag.substr(opening.size())) : std::nullopt)
        open.push_back(*color);
    else return false;
    changes.push_back({plain.size(), open.empty() ? std::nullopt : std::optional(open.back())});
    return true;
}

std::optional<Color> RichText::ColorAt(size_t byte) const {
    // With "Hi" in red and then "!", the changes are red at 0 and none at 2: byte 1 finds red,
    // byte 2 none.
    auto next = std::ranges::upper_bound(changes, byte, {}, &Change::byte);
    return next == changes.begin() ? std::nullopt : std::prev(next)->color;
}

}
