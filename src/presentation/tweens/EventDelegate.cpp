/*
 * Holds a call in one of two forms: a function given by code, or a method name whose component is
 * looked up when first needed and then remembered. Execute prefers the function and otherwise
 * resolves the name, while Equals compares each form in its own way. A list orders its entries by
 * a turn number that rises with each append, so a run can find its place again after callbacks
 * have changed the list.
 */
#include "presentation/tweens/EventDelegate.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"

FIELDS(EventDelegate, oneShot)

static std::string_view TypeNameOf(const CallArgument& value) {
    // Must follow the order of CallArgument's alternatives, since index() picks the name. Objects
    // are named by their own type instead, and an empty reference reads as "none".
    static constexpr std::string_view plainNames[] = {"none", "bool", "integer", "number", "text"};
    auto* object = std::get_if<Ref<Object>>(&value);
    return !object ? plainNames[value.index()] : *object ? (*object)->DynamicType().name : plainNames[0];
}

static void LogRefusal(const Component& part, const MethodInfo& function, std::span<const CallArgument> values) {
    std::string received;
    for (const CallArgument& value : values) received += Format(received.empty() ? "{0}" : ", {0}", TypeNameOf(value));
    Log::Error(Format("Error calling {0}.{1}: the arguments don't fit\n  Expected: {2} argument(s)\n  Received: {3}\n",
                      part.DynamicType().name, function.name, function.arguments, received),
               &part);
}

EventDelegate::EventDelegate(Callback<> callback) {
    if (!callback) return;
    plain = std::make_shared<const Callback<>>(std::move(callback));
    // The address of the shared function serves as identity: copies share it, while another entry
    // made from the same function gets a different one.
    identity.second = plain.get();
}

Component* EventDelegate::Target() const {
    if (part) return part;
    auto* named = dynamic_cast<Component*>(target.Get());
    return named ? named : FindPart(nullptr);
}

void EventDelegate::Set(const Component& newTarget, std::string_view methodName) {
    SetMethodName(methodName);
    target = &newTarget;
}

void EventDelegate::SetMethodName(std::string_view value) {
    // A fresh entry also drops what Resolve has found, so the new name is looked up again.
    EventDelegate fresh;
    fresh.oneShot = oneShot;
    fresh.target = target;
    fresh.method = value;
    *this = std::move(fresh);
}

void EventDelegate::Clear() {
    SetMethodName("");
    target = nullptr;
}

std::vector<EventDelegate::Parameter>& EventDelegate::Parameters() {
    // Resolving gives the list the size the function takes, so it can be filled before the first
    // call.
    Resolve(nullptr);
    return arguments;
}

// A target that was never given is fine, since a caller can stand in. One that was given and has
// gone still has its Id, and makes the entry invalid.
bool EventDelegate::IsValid() const { return plain ? bool(*plain) : !method.empty() && (target || !target.Id()); }

bool EventDelegate::IsEnabled() const {
    if (plain) return bool(*plain);
    Component* called = Target();
    return called && called->IsEnabled();
}

void EventDelegate::Resolve(const Component* caller) {
    Object* addressee = Addressee(caller);
    // The flag is tested last: without an addressee or a name it stays unset, and a later call
    // with a caller can still resolve the entry.
    if (!addressee || method.empty() || std::exchange(resolved, true)) return;
    part = FindPart(caller);
    if (!part)
        return Log::Error(Format("Could not find method '{0}' on {1}", method, addressee->DynamicType().name),
                          addressee);
    const MethodInfo* found = part->DynamicType().FindMethod(method);
    if (found->returnsValue)
        return Log::Error(Format("{0}.{1} must have a 'void' return type.", part->DynamicType().name, method), part);
    // Set only after the checks, so a refused method leaves it null and Execute returns false.
    function = found;
    // Parameters are kept when their number fits. One given for a function that takes two is
    // replaced by two blank ones.
    if (arguments.size() != function->arguments) arguments.assign(function->arguments, {});
}

bool EventDelegate::Execute(const Component* caller) {
    // Copies are called, since the call may replace or move this entry.
    if (auto callback = plain; callback && *callback) return (*callback)(), true;
    Resolve(caller);
    Component* called = part;
    const MethodInfo* info = function;
    if (!called || !info) return false;
    std::vector<CallArgument> values = ArgumentValues();
    // Refused arguments are logged, yet the result is true, because there was something to call.
    if (!info->call(*called, values, nullptr)) LogRefusal(*called, *info, values);
    return true;
}

bool EventDelegate::Equals(const EventDelegate& other) const {
    // An entry from code matches by identity alone, so it never equals a call by name, whose
    // identity is empty.
    if (plain || other.plain) return identity == other.identity;
    // Different targets can lead to the same component and then count as equal, but not when both
    // lead to none.
    return method == other.method && (target == other.target || (Target() && Target() == other.Target()));
}

std::string EventDelegate::ToString() const {
    Component* called = Target();
    if (!called) return plain ? "[delegate]" : "";
    std::string_view type = called->DynamicType().name;
    // Only what follows the last colon is kept: "Engine::Text" gives "Text". Without a colon, npos
    // + 1 wraps to 0 and the whole name stays.
    return Format("{0}/{1}", type.substr(type.rfind(':') + 1), method.empty() ? "[delegate]" : method);
}

void EventDelegate::ReadData(const JsonValue& json, DataReader& reader) {
    if (json.IsObject()) reader.ReadMembers(StaticType(), this, json);
    else NamedCall::ReadData(json, reader);
}

bool EventDelegate::List::IsValid() const {
    return std::ranges::any_of(entries, &EventDelegate::IsValid, &Entry::callback);
}

EventDelegate& EventDelegate::List::Append(EventDelegate entry) {
    // The counter is shared by all lists and isn't set back by Clear, so the new entry goes behind
    // the others and the list stays sorted for the search in Execute.
    return entries.emplace_back(Entry{++lastTurn, std::move(entry)}).callback;
}

void EventDelegate::List::Set(EventDelegate entry) {
    Clear();
    Append(std::move(entry));
}

void EventDelegate::List::Add(EventDelegate entry) {
    // Those whose objects have gone would pile up in a list that lives long.
    std::erase_if(entries, [](const Entry& listed) { return !listed.callback.IsValid(); });
    if (std::ranges::none_of(entries, [&](const Entry& listed) { return listed.callback.Equals(entry); }))
        Append(std::move(entry));
}

void EventDelegate::List::Add(EventDelegate entry, bool oneShot) {
    entry.oneShot = oneShot;
    Add(std::move(entry));
}

void EventDelegate::List::Add(List others) {
    // Taken over whole with their turns, which already rise; nothing is compared here.
    if (entries.empty()) return void(entries = std::move(others.entries));
    for (Entry& other : others.entries) Add(std::move(other.callback));
}

bool EventDelegate::List::Remove(const EventDelegate& entry) {
    auto found = std::ranges::find_if(entries, [&](const Entry& listed) { return listed.callback.Equals(entry); });
    if (found == entries.end()) return false;
    entries.erase(found);
    return true;
}

void EventDelegate::List::Execute(const Component* caller) {
    for (uint64_t turn = 0;;) {
        // Searched anew on each pass, since a callback may have made iterators invalid. With turns
        // 4, 7 and 9, if 7 removes 9 and appends 12, the search above 7 finds 12.
        auto next = std::ranges::upper_bound(entries, turn, {}, &Entry::turn);
        if (next == entries.end()) return;
        turn = next->turn;
        Guarded(caller, [&] { next->callback.Execute(caller); });
        // Found by turn, as the entry may have moved or gone. A one-shot leaves even if it had
        // nothing to call.
        std::erase_if(entries, [&](const Entry& entry) { return entry.turn == turn && entry.callback.oneShot; });
    }
}

void EventDelegate::List::ReadData(const JsonValue& json, DataReader& reader) {
    Clear();
    // Null leaves the list empty, and anything else that isn't an array is read as a single entry.
    if (json.IsArray())
        for (const JsonValue& entry : json.AsArray()) Append().ReadData(entry, reader);
    else if (!json.IsNull()) Append().ReadData(json, reader);
}

void EventDelegate::List::CopyData(const List& from, Cloner& cloner) {
    Clear();
    entries.reserve(from.entries.size());  // the cloner comes back to their references
    for (const Entry& entry : from.entries)
        if (!entry.callback.plain) Codec<EventDelegate>::Copy(entry.callback, Append(), cloner);
}
