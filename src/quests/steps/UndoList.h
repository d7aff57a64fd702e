#pragma once

#include "engine/object/Type.h"

// What a script has changed for the time of its run, and must put back however that ends.
class UndoList {
public:
    // An object, or a class for what all steps of one kind share.
    class Key {
    public:
        Key(const Object* object) : id(object->Id()) {}
        Key(const TypeInfo& type) : type(&type) {}
        bool operator==(const Key&) const = default;

    private:
        uint64_t id = 0;
        const TypeInfo* type = nullptr;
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
