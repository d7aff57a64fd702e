#pragma once

namespace Engine {

// The name of a class as data writes it, also of one that is only declared: "Image", "orders::Item".
// The engine's own namespace is left out.
template <class T> constexpr std::string_view TypeName() {
    std::string_view text = __PRETTY_FUNCTION__;
    constexpr std::string_view start = "T = ";
    text.remove_prefix(text.find(start) + start.size());
    text = text.substr(0, text.find_first_of(";]"));
    if (text.starts_with("const ")) text.remove_prefix(6);
    if (text.starts_with("Engine::")) text.remove_prefix(8);
    return text;
}

}
