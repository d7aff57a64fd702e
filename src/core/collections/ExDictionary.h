#pragma once

// The standard maps do the rest themselves: [] gets or makes, try_emplace adds once, insert_or_assign replaces.
namespace ExDictionary {

template <class Map, class Key>
typename Map::mapped_type GetOrDefault(const Map& map, const Key& key, typename Map::mapped_type fallback = {}) {
    auto found = map.find(key);
    return found == map.end() ? fallback : found->second;
}

}
