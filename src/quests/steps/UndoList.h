#pragma once

#include "engine/object/Type.h"

template <class T> class PerRun;

// What a script has changed for the time of its run, and must put back however that ends.
class UndoList {
public:
    // An object, or what all steps of one kind share: their class, or what they keep.
    class Key {
    public:
        Key(const Object* object) : id(object->Id()) {}
        Key(const TypeInfo& type) : shared(&type) {}
        template <class T> Key(const PerRun<T>& kept) : shared(&kept) {}
        bool operator==(const Key&) const = default;

    private:
        uint64_t id = 0;
        const void* shared = nullptr;
    };

    // Replaces the key's action. It may outlive the step that adds it, so it holds values and references, not `this`.
    void Add(Key key, std::function<void()> action);
    // For what was put back earlier: the action doesn't run.
    void Remove(Key key);
    // Each once, the newest first, whichever of them fails.
    void Run();

private:
    std::vector<std::pair<Key, std::function<void()>>> actions;
};
