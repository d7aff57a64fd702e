#pragma once

#include "core/data/CustomEnum.h"
#include "engine/object/Codec.h"

// Objects by the values of a CustomEnum; in data { "Zzz": "bubbles/Zzz" }.
template <class TEnum, class T> class CustomEnumDictionary {
public:
    // Null without an entry.
    T* Get(const TEnum& key) const {
        auto found = entries.find(key);
        return found == entries.end() ? nullptr : found->second.Get();
    }
    auto begin() const { return entries.begin(); }
    auto end() const { return entries.end(); }

    void ReadData(const JsonValue& json, DataReader& reader) { ReadInto(entries, json, reader); }
    void CopyData(const CustomEnumDictionary& from, Cloner& cloner) {
        Codec<decltype(entries)>::Copy(from.entries, entries, cloner);
    }

private:
    std::map<TEnum, Ref<T>> entries;
};
