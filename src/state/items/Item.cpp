/*
 * Builds, copies, saves and reads the stacks that item handles share. Writes go through Shared, so
 * they reach every handle of a stack, while Clone and Process make separate stacks first. Authored
 * data is brought to one long form by SpelledOut and then taken apart by ReadStack, which extended
 * items call too.
 */
#include "state/items/Item.h"

#include "core/text/ShortNumbers.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Codec.h"
#include "state/items/ItemDatabase.h"

Item::Item(int id, double count) : Item(std::make_shared<Stack>(), id, count) {}
Item::Item(const ItemData* kind, double count) : Item(kind ? kind->id : NoKind, count) {}
Item::Item(const JsonObject& json) : Item(NoKind, 0) { Deserialize(json); }

// Takes over a stack that must not be null and overwrites its kind and count; whatever else a
// derived stack holds stays.
Item::Item(std::shared_ptr<Stack> fresh, int id, double count) : stack(std::move(fresh)) {
    stack->id = id;
    stack->count = count;
}

// Writing through a none item throws here instead of being lost silently.
Item::Stack& Item::Shared() const {
    if (!stack) throw std::logic_error("An item that is none has no stack");
    return *stack;
}

ItemData* Item::Data() const { return ItemDatabase::Instance()[Id()]; }
void Item::SetData(const ItemData* kind) const { Shared().id = kind ? kind->id : NoKind; }
std::string Item::Name() const { return Data() ? Data()->Name() : ""; }
Sprite* Item::Icon() const { return Data() ? Data()->icon.Get() : nullptr; }
std::string Item::Label() const { return ToStringShortened(Count()); }

// Copy is virtual, so an extended stack keeps its extra even when cloned through a plain Item.
Item Item::Clone() const { return stack ? Item(stack->Copy(), Id(), Count()) : Item(); }

JsonObject Item::Serialize() const {
    if (!stack) return nullptr;
    JsonObject json{{"n", Id()}, {"c", Count()}};
    stack->Write(json);
    return json;
}

void Item::Deserialize(const JsonObject& json) const {
    // A missing or negative "n" falls back to "i": {"i": 7, "c": 3} gives kind 7, count 3.
    int id = json.Get("n", NoKind);
    Shared().id = id >= 0 ? id : json.Get("i", NoKind);  // the key of older profiles
    constexpr double most = 1e100;  // sums and products of counts stay finite, and so can be saved again
    stack->count = json.GetWithin("c", 0.0, -most, most);
    stack->Read(json);
}

ItemData* Item::Coin() { return ItemDatabase::Instance().basicCurrency; }
ItemData* Item::Gem() { return ItemDatabase::Instance().bankCurrency; }
int Item::CoinID() { return ItemDatabase::Instance().BasicCurrencyId(); }
int Item::GemID() { return ItemDatabase::Instance().BankCurrencyId(); }
int Item::ExperienceID() { return ItemDatabase::Instance().ExpId(); }

ItemList Item::Clones(const ItemList& items) {
    return Process(items, [](const Item&) {});
}

ItemList Item::Process(const ItemList& items, const std::function<void(const Item&)>& operation) {
    ItemList clones;
    // A none item stays none in the result, so positions match the original list, but the
    // operation isn't called for it.
    for (const Item& item : items)
        if (clones.emplace_back(item.Clone())) operation(clones.back());
    return clones;
}

static JsonValue SpelledOut(std::string_view kind, const JsonValue& count, const JsonValue& place) {
    return JsonValue(JsonObject{{"item", JsonValue(kind).PlacedAt(place)}, {"count", count}}).PlacedAt(place);
}

// "coins" becomes {"item": "coins", "count": 1}, and {"coins": 10} becomes {"item": "coins",
// "count": 10}. A lone "item" or "count" member isn't mistaken for a kind's name.
static JsonValue SpelledOut(const JsonValue& json) {
    if (json.IsText()) return SpelledOut(json.AsText(), 1, json);
    JsonObject members = json.AsObject();
    if (members.Count() != 1 || members.Has("item") || members.Has("count")) return json;
    return SpelledOut(members.begin()->key, members.begin()->value, json);
}

void Engine::Codec<ItemList>::Read(ItemList& items, const JsonValue& json, DataReader& reader) {
    // With the wrong type of value the list keeps what it held.
    if (!reader.Expect(json.IsArray() || json.IsObject(), json, "a list of items")) return;
    items.clear();
    for (const JsonValue& item : json.AsArray()) items.emplace_back().ReadData(item, reader);
    for (const auto& [kind, count] : json.AsObject())
        items.emplace_back().ReadData(SpelledOut(kind, count, count), reader);
}

void Item::ReadData(const JsonValue& json, DataReader& reader) {
    JsonObject rest = ReadStack(std::make_shared<Stack>(), SpelledOut(json), reader).AsObject();
    // A plain stack has no place for further members, so each one left over is reported.
    for (const auto& [name, value] : rest) reader.Error(value, Format("An item has no member \"{0}\"", name));
}

JsonValue Item::ReadStack(std::shared_ptr<Stack> fresh, const JsonValue& json, DataReader& reader) {
    JsonObject rest;
    // Cleared first, so that null or a value of the wrong type leaves the item none.
    stack = nullptr;
    if (!json.IsNull() && reader.Expect(json.IsObject(), json, "an item with its count")) {
        Ref<ItemData> kind;
        double count = 1;
        for (const auto& [name, value] : json.AsObject()) {
            if (name == "item") ReadInto(kind, value, reader);
            else if (name == "count") ReadInto(count, value, reader);
            else rest.Set(name, value);
        }
        *this = Item(std::move(fresh), kind ? kind->id : NoKind, count);
    }
    return JsonValue(rest).PlacedAt(json);
}
