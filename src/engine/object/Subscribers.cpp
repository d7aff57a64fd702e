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
    Subscribers copy = other;
    std::swap(list, copy.list);
    return *this;
}

Subscribers::~Subscribers() { Clear(); }

void Subscribers::Add(const Subscriber& added) {
    std::vector<Subscriber> next;
    next.reserve(size_t(end() - begin()) + 1);
    // Those whose objects have gone leave here.
    std::copy_if(begin(), end(), std::back_inserter(next), std::mem_fn(&Subscriber::IsAlive));
    next.push_back(added);
    Clear();
    list = new List{std::move(next)};
}

void Subscribers::Remove(const void* target, const void* id) {
    for (const Subscriber* found = end(); found != begin();) {
        if ((--found)->target != target || found->id != id || !found->IsAlive()) continue;
        std::vector<Subscriber> next(begin(), found);
        next.insert(next.end(), found + 1, end());
        Clear();
        list = new List{std::move(next)};
        return;
    }
}

void Subscribers::Clear() {
    if (List* held = std::exchange(list, nullptr); held && --held->holders == 0) delete held;
}

bool Subscribers::IsEmpty() const { return std::none_of(begin(), end(), std::mem_fn(&Subscriber::IsAlive)); }

const Subscribers::Subscriber* Subscribers::begin() const { return list ? list->entries.data() : nullptr; }
const Subscribers::Subscriber* Subscribers::end() const { return list ? begin() + list->entries.size() : nullptr; }

}
