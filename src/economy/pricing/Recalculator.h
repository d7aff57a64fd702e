#pragma once

#include "engine/object/Ref.h"

class DatabaseEntry;

// A value for each item kind id, and what the modifiers that were registered for it make of it. T is double or int.
template <class T> class Recalculator {
public:
    using Modificator = std::function<void(T& value)>;

    // By id. All modifiers are dropped.
    void Init(std::vector<T> values);

    // 0 for what it doesn't have.
    T GetValue(int id) const;
    T GetValue(const DatabaseEntry* entry) const;

    // Modifiers apply in the order of their registration; an owner's second one for an id takes the place of its
    // first. An owner unregisters before it goes: its modifier would stay in the value until the next change.
    void Register(int id, const Object* owner, Modificator modificator);
    void Unregister(int id, const Object* owner);
    // For a modifier that would now answer otherwise.
    void UpdateMultiplier(int id);

private:
    struct Registration {
        Ref<const Object> owner;
        Modificator modify;
    };

    Registration* Find(int id, const Object& owner);

    std::vector<T> baseValues, finalValues;
    std::unordered_map<int, std::vector<Registration>> modificators;
};

extern template class Recalculator<double>;
extern template class Recalculator<int>;
