/*
 * Reads anchors and margins from data. Both go through ReadFour, which makes four numbers of the
 * shorter forms; anchors may also be a name, looked up in a fixed table.
 */
#include "engine/ui/Anchors.h"

#include "engine/object/Codec.h"

namespace Engine {

static std::optional<Anchors> AnchorsNamed(std::string_view name) {
    // The four numbers are min x, min y, max x, max y, with y upwards: "top-stretch" is {0, 1, 1,
    // 1}, the upper edge over its full width.
    static const std::pair<std::string_view, Vector4> named[] = {
        {"top-left", {0, 1, 0, 1}},     {"top", {.5f, 1, .5f, 1}},        {"top-right", {1, 1, 1, 1}},
        {"left", {0, .5f, 0, .5f}},     {"center", {.5f, .5f, .5f, .5f}}, {"right", {1, .5f, 1, .5f}},
        {"bottom-left", {0, 0, 0, 0}},  {"bottom", {.5f, 0, .5f, 0}},     {"bottom-right", {1, 0, 1, 0}},
        {"top-stretch", {0, 1, 1, 1}},  {"stretch-x", {0, .5f, 1, .5f}},  {"bottom-stretch", {0, 0, 1, 0}},
        {"left-stretch", {0, 0, 0, 1}}, {"stretch-y", {.5f, 0, .5f, 1}},  {"right-stretch", {1, 0, 1, 1}},
        {"stretch", {0, 0, 1, 1}}};
    for (const auto& [known, points] : named)
        if (known == name) return Anchors{{points.x, points.y}, {points.z, points.w}};
    return {};
}

// One number, two or four; fewer than four repeat.
static Vector4 ReadFour(const JsonValue& json, DataReader& reader) {
    // The pair is repeated as a whole: [10, 20] becomes 10, 20, 10, 20. For anchors that makes min
    // and max the same point, for margins it sets left and right to 10, top and bottom to 20.
    if (json.AsArray().Count() == 2) {
        Vector2 two;
        ReadValue(two, json, reader);
        return {two, two};
    }
    Vector4 four;
    ReadValue(four, json, reader);
    return four;
}

void Anchors::ReadData(const JsonValue& json, DataReader& reader) {
    if (!json.IsText()) {
        Vector4 points = ReadFour(json, reader);
        *this = {{points.x, points.y}, {points.z, points.w}};
    } else if (auto named = AnchorsNamed(json.AsText());
               reader.Expect(bool(named), json, "a place, as \"top-left\", \"center\" or \"stretch\"")) {
        *this = *named;
    }
}

void Margins::ReadData(const JsonValue& json, DataReader& reader) {
    Vector4 sides = ReadFour(json, reader);
    *this = {sides.x, sides.y, sides.z, sides.w};
}

}
