/*
 * Keeps an event's subscribers in a heap list that copies share through a count of holders. Add
 * and Remove go through Own, which splits off a private list first when others hold this one, so a
 * loop over a copy isn't disturbed.
 */
#include "engine/object/Subscribers.h"

namespace Engine {

struct Subscribers::List {
    std::vector<Subscriber> entries;
    int holders = 1;
};

Subscribers::Subscribers(const Subscribers& other) noexcept : list(other.list) {
    if (list) ++list->holders;
}

Subscribers& Subscribers::operator=(const Subscribers& other) noexcept {
    // The copy takes its hold before the old list is let go, so assigning an event to itself is
    // harmless.
    Subscribers copy = other;
    std::swap(list, copy.list);
    return *this;
}

Subscribers::~Subscribers() { Clear(); }

std::vector<Subscribers::Subscriber>& Subscribers::Own() {
    if (!list || list->holders > 1) {
        List* own = new List;
        own->entries.reserve(size_t(end() - begin()) + 1);
        own->entries.assign(begin(), end());
        // Nulls list, after which begin and end give nothing; the entries must be copied before.
        Clear();
        list = own;
    }
    std::erase_if(list->entries, [](const Subscriber& entry) { return !entry.IsAlive(); });
    return list->entries;
}

void Subscribers::Add(const Subscriber& added) { Own().push_back(added); }

void Subscribers::Remove(const void* target, const void* id) {
    auto isIt = [&](const Subscriber& entry) { return entry.target == target && entry.id == id && entry.IsAlive(); };
    // A miss returns before Own, which might copy the list for nothing.
    if (std::none_of(begin(), end(), isIt)) return;
    auto& entries = Own();
    // base() points one past the match: in A, B, A the last A is found with base() at 3, and 2 is
    // erased.
    entries.erase(std::ranges::find_if(std::views::reverse(entries), isIt).base() - 1);
}

void Subscribers::Clear() {
    if (List* held = std::exchange(list, nullptr); held && --held->holders == 0) delete held;
}

bool Subscribers::IsEmpty() const { return std::none_of(begin(), end(), std::mem_fn(&Subscriber::IsAlive)); }

const Subscribers::Subscriber* Subscribers::begin() const { return list ? list->entries.data() : nullptr; }
const Subscribers::Subscriber* Subscribers::end() const { return list ? begin() + list->entries.size() : nullptr; }

}
