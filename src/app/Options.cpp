/*
 * Reads the command line from left to right into an Options, where a later option overwrites an
 * earlier one of its kind. It stops with an exception at the first word it can't use; combinations
 * are checked after the loop, so their order doesn't matter.
 */
#include "app/Options.h"

#include "engine/system/Strings.h"

// Takes 0 as well. The negated test also turns away a NaN, for which every comparison is false.
template <class Number> static Number Positive(std::string_view text, std::string_view option) {
    auto number = ParseNumber<Number>(text);
    if (!number || !(*number >= 0)) throw std::invalid_argument(Format("{0} can't take \"{1}\"", option, text));
    return *number;
}

Options Options::Parse(std::span<char* const> arguments) {
    Options options;
    for (size_t i = 0; i < arguments.size(); ++i) {
        std::string_view option = arguments[i];
        // Moves i on to the value, so the loop next looks at the word after it.
        auto value = [&]() -> std::string_view {
            if (++i == arguments.size()) throw std::invalid_argument(Format("{0} needs a value", option));
            return arguments[i];
        };
        if (option == "--help") options.help = true;
        else if (option == "--online") options.online = true;
        else if (option == "--town") options.town = true;
        else if (option == "--shot") options.shot = value();
        else if (option == "--touches") options.touches = value();
        else if (option == "--show") options.show = value();
        else if (option == "--open") options.open = value();
        else if (option == "--scene") options.scene = value();
        else if (option == "--saves") options.saves = value();
        else if (option == "--seconds") options.seconds = Positive<float>(value(), option);
        else if (option == "--level") options.level = Positive<int>(value(), option);
        else if (option == "--portrait") options.size = {900, 1600};
        else if (option == "--size") {
            auto sides = Split(value(), 'x');
            // With one side, or three, the second becomes an empty text, which is refused as no
            // number; "1600x900" gives 1600 and 900.
            options.size = {Positive<int>(sides[0], option), Positive<int>(sides.size() == 2 ? sides[1] : "", option)};
            options.fitsDisplay = false;
        } else throw std::invalid_argument(Format("Unknown option {0}; see --help", option));
    }
    if (options.town && options.level) throw std::invalid_argument("--town has a level of its own");
    return options;
}
