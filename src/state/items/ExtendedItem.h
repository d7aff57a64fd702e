#pragma once

#include "engine/object/DataReader.h"
#include "state/items/Item.h"

// The base of stacks that carry more than kind and count. Such a stack stays what it is when it is passed on as an
// Item: it is saved and cloned whole, and As gives it back.
//
//     struct Sale { int64_t Time = 0; void Serialize(JsonObject&) const; void Deserialize(const JsonObject&); };
//     class ItemTimed : public ExtendedItem<ItemTimed, Sale> { public: using ExtendedItem::ExtendedItem; };
//     ItemTimed slot(wheat, 3);  slot->Time = end;
//
// The two functions are optional. Where Extra is a RECORD, data sets its members beside "item" and "count".
template <class Derived, class Extra> class ExtendedItem : public Item {
public:
    ExtendedItem() = default;
    ExtendedItem(std::nullptr_t) {}
    ExtendedItem(int id, double count) : Item(std::make_shared<Extended>(), id, count) {}
    ExtendedItem(const ItemData* kind, double count) : ExtendedItem(NoKind, count) { SetData(kind); }
    explicit ExtendedItem(const JsonObject& json) : ExtendedItem(NoKind, 0) { Deserialize(json); }

    // The same stack; none when it is of another class.
    static Derived As(const Item& item) {
        Derived same;
        same.stack = std::dynamic_pointer_cast<Extended>(StackOf(item));
        return same;
    }
    // A new stack of that kind and count, with the extra too when the original has it; none for none.
    static Derived CopyOf(const Item& item) {
        if (!item || As(item)) return As(item.Clone());
        return As(ExtendedItem(item.Id(), item.Count()));
    }
    Derived Clone() const { return CopyOf(*this); }

    Extra* operator->() const { return &static_cast<Extended&>(Shared()).extra; }

    void ReadData(const JsonValue& json, DataReader& reader) {
        [[maybe_unused]] JsonValue rest = ReadStack(std::make_shared<Extended>(), json, reader);
        if constexpr (requires { Extra::StaticType(); })
            if (*this) reader.ReadMembers(Extra::StaticType(), operator->(), rest);
    }

private:
    struct Extended : Stack {
        std::shared_ptr<Stack> Copy() const override { return std::make_shared<Extended>(*this); }
        void Write([[maybe_unused]] JsonObject& json) const override {
            if constexpr (requires { extra.Serialize(json); }) extra.Serialize(json);
        }
        void Read([[maybe_unused]] const JsonObject& json) override {
            if constexpr (requires { extra.Deserialize(json); }) extra.Deserialize(json);
        }

        Extra extra;
    };
};
