/*
 * Keeps a base value for each id beside the value that its registered modifiers make of it.
 * Register and Unregister change an id's list and then have UpdateMultiplier work out the result,
 * so GetValue only reads a stored number.
 */
#include "economy/pricing/Recalculator.h"

#include "core/collections/ExList.h"
#include "core/data/DatabaseEntry.h"

template <class T> void Recalculator<T>::Init(std::vector<T> values) {
    finalValues = baseValues = std::move(values);
    modificators.clear();
}

template <class T> T Recalculator<T>::GetValue(int id) const { return ExList::Get(finalValues, id); }
template <class T> T Recalculator<T>::GetValue(const DatabaseEntry* entry) const {
    return entry ? GetValue(entry->id) : 0;
}

template <class T> auto Recalculator<T>::Find(int id, const Object& owner) -> Registration* {
    for (Registration& registration : modificators[id])
        if (registration.owner.Id() == owner.Id()) return &registration;
    return nullptr;
}

template <class T> void Recalculator<T>::Register(int id, const Object* owner, Modificator modificator) {
    if (!owner) return;
    // A replacement keeps its place in the order. With base 10, a first modifier adding 5 and a
    // second doubling, the value is 30; if the first now adds 1, it is 22.
    if (Registration* earlier = Find(id, *owner)) earlier->modify = std::move(modificator);
    else modificators[id].push_back({owner, std::move(modificator)});
    UpdateMultiplier(id);
}

template <class T> void Recalculator<T>::Unregister(int id, const Object* owner) {
    Registration* leaving = owner ? Find(id, *owner) : nullptr;
    if (!leaving) return;
    // Only marks the entry; UpdateMultiplier erases it together with those whose owner is gone.
    leaving->owner = nullptr;
    UpdateMultiplier(id);
}

template <class T> void Recalculator<T>::UpdateMultiplier(int id) {
    if (!ExList::IsInRange(baseValues, id)) return;
    std::vector<Registration>& registered = modificators[id];
    std::erase_if(registered, [](const Registration& registration) { return !registration.owner; });

    // Starts from the base each time, so that repeated updates don't pile up.
    T value = baseValues[size_t(id)];
    for (const Registration& registration : registered) registration.modify(value);
    finalValues[size_t(id)] = value;
}

template class Recalculator<double>;
template class Recalculator<int>;
