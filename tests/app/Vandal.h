/*
 * Spoils one entry of a stored profile per call of Damage. The entry's text is parsed, copied
 * value by value with random losses, repeats and replacements, and written back as JSON. Damaged
 * first sets the chance of a hit from the size of the value, and the recursion through Inside and
 * Changed then reads it, so it has to run before them.
 */
#pragma once

#include "app/Dice.h"
#include "engine/system/Json.h"
#include "state/profile/ProfileDictionary.h"

// Changes values anywhere in what comes from outside, whatever it means.
class Vandal {
public:
    explicit Vandal(Dice& dice) : dice(dice) {}

    void Damage(ProfileDictionary& profile) {
        std::vector<std::string> keys;
        // Longer texts are drawn more often, but by their root: one of 100 characters is listed 11
        // times, one of 10000 just 101 times. The profile must not be empty.
        for (const auto& [key, text] : profile) keys.insert(keys.end(), 1 + size_t(std::sqrt(text.size())), key);
        const std::string key = dice.OneOf(keys);
        if (dice.Chance(0.03f)) return void(profile.erase(key));
        profile[key] = Damaged(JsonValue::FromJson(profile[key]).value_or(JsonValue())).ToJson();
    }

    // A few of its values, or a good part of them.
    JsonValue Damaged(const JsonValue& value) {
        // The number drawn is roughly how many hits to aim for: 3 in a value of 60 parts gives
        // 0.05. CountIn counts the value itself, so it never divides by zero.
        chance = dice.OneOf<float>({1, 3, 10, 30}) / float(CountIn(value));
        return value.IsObject() ? Inside(value) : Wrong();
    }

private:
    static int CountIn(const JsonValue& value) {
        int count = 1;
        for (const JsonValue& entry : value.AsArray()) count += CountIn(entry);
        for (const JsonMember& member : value.AsObject()) count += CountIn(member.value);
        return count;
    }

    bool Strikes(float share) { return dice.Chance(std::min(chance, 0.5f) * share); }
    JsonValue Changed(const JsonValue& value) { return Strikes(value.IsNumber() ? 1 : 0.3f) ? Wrong() : Inside(value); }

    JsonValue Inside(const JsonValue& value) {
        if (value.IsObject()) {
            JsonObject changed;
            for (const auto& [key, member] : value.AsObject())
                if (!Strikes(0.2f)) changed.Set(key, Changed(member));
            return changed;
        }
        if (!value.IsArray()) return value;
        JsonArray changed;
        // Of the entries struck here, two in five vanish, two in five are doubled and one in five
        // comes twenty times. Each copy is changed on its own, so they may differ.
        for (const JsonValue& entry : value.AsArray())
            for (int copies = Strikes(0.6f) ? dice.OneOf<int>({0, 0, 2, 2, 20}) : 1; copies > 0; --copies)
                changed.Add(Changed(entry));
        return changed;
    }

    JsonValue Wrong() {
        static const JsonArray values = JsonValue::FromJson(R"([null, true, "", "text", [], [[]], [-1], {}, {"":{}},
            0, 1, 2, 7, -1, 0.5, 1e-40, 49, 255, 256, 999, -999, 65535, 1e6, 1e9, 3e9, -3e9, 2147483646, 2147483647,
            -2147483648, 9223372036854775807, -9223372036854775808, 3e38, 1.7e308, -1.7e308])")
                                            ->AsArray();
        return dice.OneOf(std::vector(values.begin(), values.end()));
    }

    Dice& dice;
    float chance = 0;
};
