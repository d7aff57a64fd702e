#pragma once

#include "engine/object/Ref.h"

// What a look-up found, as it was at that moment. It may be kept, and walked while entities come and go: one that has
// been destroyed since is passed over.
template <class T> class FoundEntities {
public:
    class Iterator {
    public:
        using value_type = T*;
        using difference_type = ptrdiff_t;

        Iterator() = default;
        Iterator(const Ref<T>* place, const Ref<T>* end) : place(place), end(end) { SkipDestroyed(); }
        T* operator*() const { return place->Get(); }
        Iterator& operator++() { return ++place, SkipDestroyed(), *this; }
        Iterator operator++(int) { return std::exchange(*this, std::next(*this)); }
        bool operator==(const Iterator& other) const { return place == other.place; }

    private:
        void SkipDestroyed() {
            while (place != end && !*place) ++place;
        }
        const Ref<T>*place = nullptr, *end = nullptr;
    };
    using value_type = T*;
    using const_iterator = Iterator;

    Iterator begin() const { return {found.data(), found.data() + found.size()}; }
    Iterator end() const { return {found.data() + found.size(), found.data() + found.size()}; }
    bool empty() const { return begin() == end(); }
    size_t size() const { return size_t(std::distance(begin(), end())); }
    // To sort or pick from, within the call.
    std::vector<T*> ToVector() const { return {begin(), end()}; }

    void Add(T* entity) { found.push_back(entity); }

private:
    std::vector<Ref<T>> found;
};
