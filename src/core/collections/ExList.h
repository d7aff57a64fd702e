#pragma once

#include "engine/system/Random.h"

// For vectors, arrays and spans. Nothing here fails on missing data: it gives the fallback.
namespace ExList {

template <class List> using Element = std::ranges::range_value_t<List>;

template <class List> bool IsInRange(const List& list, int64_t index) { return index >= 0 && index < std::ssize(list); }

template <class List> Element<List> Get(const List& list, int64_t index, Element<List> fallback = {}) {
    return IsInRange(list, index) ? list[size_t(index)] : fallback;
}
template <class Grid>
Element<Element<Grid>> Get(const Grid& grid, int64_t first, int64_t second, Element<Element<Grid>> fallback) {
    return IsInRange(grid, first) ? Get(grid[size_t(first)], second, fallback) : fallback;
}
template <class List> Element<List> GetClamped(const List& list, int64_t index, Element<List> fallback = {}) {
    return Get(list, std::min<int64_t>(std::max<int64_t>(index, 0), std::ssize(list) - 1), fallback);
}
template <class List> Element<List> GetRandom(const List& list, Element<List> fallback = {}) {
    return std::empty(list) ? fallback : list[size_t(Random::Range(0, int(std::size(list))))];
}

template <class List> Element<List> First(const List& list, Element<List> fallback = {}) {
    return Get(list, 0, fallback);
}
// The one that beats the others; of equals, the earliest.
template <class List, std::predicate<Element<List>, Element<List>> Better>
Element<List> First(const List& list, Better better, Element<List> fallback = {}) {
    return std::empty(list) ? fallback : *std::min_element(std::begin(list), std::end(list), better);
}

// Of the last element that equals a value or satisfies a predicate; -1 when none does.
template <class List, class Wanted> int IndexOf(const List& list, const Wanted& wanted) {
    for (size_t i = std::size(list); i-- > 0;) {
        if constexpr (std::is_invocable_r_v<bool, Wanted, const Element<List>&>) {
            if (wanted(list[i])) return int(i);
        } else if (list[i] == wanted) {
            return int(i);
        }
    }
    return -1;
}
template <class List, class Wanted> bool Contains(const List& list, const Wanted& wanted) {
    return IndexOf(list, wanted) >= 0;
}

// Both wrap at the ends; from an element that isn't there they come to the first, or the last.
template <class List>
Element<List> GetNext(const List& list, const Element<List>& current, Element<List> fallback = {}) {
    int next = IndexOf(list, current) + 1;
    return Get(list, IsInRange(list, next) ? next : 0, fallback);
}
template <class List>
Element<List> GetPrev(const List& list, const Element<List>& current, Element<List> fallback = {}) {
    int index = IndexOf(list, current);
    return Get(list, index > 0 ? index - 1 : std::ssize(list) - 1, fallback);
}

// True when it was added.
template <class T> bool AddOnce(std::vector<T>& list, const std::type_identity_t<T>& value) {
    if (Contains(list, value)) return false;
    list.push_back(value);
    return true;
}

template <class List> void Replace(List& list, const Element<List>& old, Element<List> replacement) {
    if (auto found = std::find(std::begin(list), std::end(list), old); found != std::end(list))
        *found = std::move(replacement);
}

template <class List> List& Shuffle(List& list) {
    for (auto next = std::begin(list); next != std::end(list); ++next) {
        auto drawn = next + Random::Range(0, int(std::end(list) - next));
        std::rotate(next, drawn, drawn + 1);
    }
    return list;
}

}
