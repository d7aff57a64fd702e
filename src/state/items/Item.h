#pragma once

#include "core/ILabeledIcon.h"
#include "engine/object/Ref.h"
#include "engine/system/Json.h"

class ItemData;
namespace Engine {
class Cloner;
class DataReader;
}

class Item;
using ItemList = std::vector<Item>;

// A handle to a stack of one item kind: copies of it share the stack and see each other's changes; Clone makes
// another stack. Made from nothing it is none, which reads as kind -1 and count 0, and can't be written to.
// Data writes { "item": "coins", "count": 10 }, or short { "coins": 10 }, or "coins" for one. For stacks that carry
// more, see ExtendedItem.
class Item : public ILabeledIcon {
public:
    static constexpr int NoKind = -1;

    Item() = default;
    Item(std::nullptr_t) {}
    Item(int id, double count);
    Item(const ItemData* kind, double count);
    explicit Item(const JsonObject& json);
    explicit operator bool() const { return bool(stack); }

    int Id() const { return stack ? stack->id : NoKind; }
    double Count() const { return stack ? stack->count : 0; }
    void SetCount(double value) const { Shared().count = value; }
    // None for a kind that the table doesn't have.
    ItemData* Data() const;
    void SetData(const ItemData* kind) const;
    // The kind's name, which is also the key of its text.
    std::string Name() const;
    Sprite* Icon() const override;
    std::string Label() const override;

    // With what an extended stack carries.
    Item Clone() const;
    JsonObject Serialize() const;
    void Deserialize(const JsonObject& json) const;

    // Of the same kind, whatever the counts.
    bool operator==(const Item& other) const { return bool(*this) == bool(other) && Id() == other.Id(); }
    bool IsSameStack(const Item& other) const { return stack == other.stack; }

    // The basic currency and the premium one.
    static ItemData* Coin();
    static ItemData* Gem();
    static int CoinID();
    static int GemID();
    static int ExperienceID();
    static ItemList Clones(const ItemList& items);
    // Clones, each handed to the operation.
    static ItemList Process(const ItemList& items, const std::function<void(const Item&)>& operation);

    void ReadData(const JsonValue& json, DataReader& reader);
    void CopyData(const Item& original, Cloner&) { stack = original.Clone().stack; }

protected:
    struct Stack {
        virtual ~Stack() = default;
        virtual std::shared_ptr<Stack> Copy() const { return std::make_shared<Stack>(*this); }
        virtual void Write(JsonObject&) const {}
        virtual void Read(const JsonObject&) {}

        int id = NoKind;
        double count = 0;
    };

    Item(std::shared_ptr<Stack> fresh, int id, double count);
    Stack& Shared() const;
    static const std::shared_ptr<Stack>& StackOf(const Item& item) { return item.stack; }
    // Kind and count; what else is written there is given back.
    JsonValue ReadStack(std::shared_ptr<Stack> fresh, const JsonValue& json, DataReader& reader);

    std::shared_ptr<Stack> stack;
};

// Data writes a list of items, or short { "wheat": 3, "milk": 1 }.
template <> struct Engine::Codec<ItemList> {
    static void Read(ItemList& items, const JsonValue& json, DataReader& reader);
    static void Copy(const ItemList& from, ItemList& to, Cloner&) { to = Item::Clones(from); }
};
