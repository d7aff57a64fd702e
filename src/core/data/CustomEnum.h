#pragma once

#include "engine/object/DataReader.h"

// An enumeration of numbers or texts to which any module may add values:
//     struct BubbleType : CustomEnum<BubbleType, int> { using CustomEnum::CustomEnum; static const BubbleType Zzz; };
//     const BubbleType BubbleType::Zzz = Define("Zzz", 2);      // in a source file
// Data names a value by its name, else by its number or text.
template <class TEnum, class TValue> class CustomEnum {
public:
    CustomEnum() = default;
    explicit CustomEnum(TValue value) : value(std::move(value)) {}
    static TEnum Define(std::string_view name, TValue value) {
        Named().emplace(name, value);
        return TEnum(std::move(value));
    }

    const TValue& Value() const { return value; }
    auto operator<=>(const CustomEnum&) const = default;
    bool operator==(const CustomEnum&) const = default;
    bool operator==(std::string_view text) const requires std::is_same_v<TValue, std::string> { return value == text; }
    operator std::string_view() const requires std::is_same_v<TValue, std::string> { return value; }
    friend std::string ToText(const TEnum& of) { return Engine::ToText(of.value); }

    struct Hash {
        size_t operator()(const CustomEnum& of) const { return std::hash<TValue>()(of.value); }
    };

    void ReadData(const JsonValue& json, DataReader& reader) {
        if (auto named = Named().find(json.AsText()); named != Named().end()) value = named->second;
        else if (auto plain = json.As<TValue>()) value = *plain;
        else reader.Error(json, Format("{0} is no {1}", json.ToJson(), TypeName<TEnum>()));
    }

private:
    static NameMap<TValue>& Named() {
        static NameMap<TValue> named;
        return named;
    }

    TValue value{};
};
