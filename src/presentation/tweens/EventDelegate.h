#pragma once

#include "engine/scene/NamedCall.h"

// An entry of a list of callbacks: a call by name, which data can write, or a function given by code.
// Data writes it as a NamedCall, with "oneShot" beside the other members.
class EventDelegate : private NamedCall {
public:
    RECORD(EventDelegate, NamedCall)
    using NamedCall::Parameter;
    class List;

    EventDelegate() = default;
    EventDelegate(const Component& target, std::string_view methodName) { Set(target, methodName); }
    // Equal only to its own copies.
    EventDelegate(Callback<> callback);
    template <std::invocable Function>
    EventDelegate(const Object* owner, Function function) : EventDelegate(Callback<>(owner, std::move(function))) {}
    // Equal to every entry of this object and function.
    template <auto Function, class Owner> static EventDelegate Of(Owner* owner) {
        EventDelegate entry(owner, [owner] { std::invoke(Function, owner); });
        entry.identity = {owner->Id(), &functionId<Function>};
        return entry;
    }

    // Leaves its list when it has run.
    bool oneShot = false;

    Component* Target() const;
    const std::string& MethodName() const { return method; }
    // These three forget the parameters, and whatever function the entry stood for.
    void Set(const Component& target, std::string_view methodName);
    void SetTarget(const Component& value) { Set(value, std::string(method)); }
    void SetMethodName(std::string_view value);
    void Clear();

    // One for each that the function takes.
    std::vector<Parameter>& Parameters();
    bool IsValid() const;
    bool IsEnabled() const;

    // False when there is nothing to call. An entry without a target looks for its function around the caller.
    bool Execute(const Component* caller = nullptr);

    // Parameters and oneShot don't count.
    bool Equals(const EventDelegate& other) const;
    std::string ToString() const;

    void ReadData(const JsonValue& json, DataReader& reader);

private:
    // Once: a function that can't be called is one error, and then the entry does nothing.
    void Resolve(const Component* caller);

    std::shared_ptr<const Callback<>> plain;
    std::pair<uint64_t, const void*> identity{};
    Ref<Component> part;
    const MethodInfo* function = nullptr;
    bool resolved = false;
};

// Callbacks in their order, none of them twice. In data one entry or a list of them.
class EventDelegate::List {
public:
    size_t Count() const { return entries.size(); }
    bool IsValid() const;

    void Set(EventDelegate entry);
    // Nothing when an equal one is listed.
    void Add(EventDelegate entry);
    void Add(EventDelegate entry, bool oneShot);
    void Add(List others);
    bool Remove(const EventDelegate& entry);
    void Clear() { entries.clear(); }

    // A failure is logged and the rest runs. Callbacks may change the list: what they add runs too, what they remove
    // doesn't.
    void Execute(const Component* caller = nullptr);

    void ReadData(const JsonValue& json, DataReader& reader);
    // Functions given by code belong to the original.
    void CopyData(const List& from, Cloner& cloner);

private:
    struct Entry {
        uint64_t turn;  // rises along the list, and tells a run where it stands whatever came and went
        EventDelegate callback;
    };
    static inline uint64_t lastTurn = 0;

    EventDelegate& Append(EventDelegate entry = {});

    std::vector<Entry> entries;
};
