#include "state/items/ItemStorage.h"

#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"

FIELDS(ItemStorage, name, icon, categories, unlimited, size)

PlayerItems* ItemStorage::Owner() const { return owner; }
Sprite* ItemStorage::StorageIcon() const { return icon; }

bool ItemStorage::Claims(const ItemData& kind) const {
    return std::ranges::find(categories, kind.Category()) != categories.end();
}

ItemList ItemStorage::GetItems() const {
    auto held = std::views::values(stacks);
    return {held.begin(), held.end()};
}

// Summed each time, since whoever has a stack may write to it.
double ItemStorage::CurrentAmount() const {
    double amount = 0;
    for (const auto& [id, stack] : stacks) amount += stack.Count();
    return amount;
}

double ItemStorage::MaxCapacity() const { return unlimited ? std::numeric_limits<double>::infinity() : Size().Value(); }

void ItemStorage::SetSize(const UpgradeableValue* definition) {
    if (!definition) return otherSize.Reset();
    constexpr int mostSteps = 10'000;  // a formula may grow for ever and still never get there
    auto next = Make<UpgradeableValue>(*definition, StorageLevel());
    for (int step = 0; step < mostSteps && next->Value() < Size().Value(); ++step) {
        if (next->ValueAt(next->Level() + 1) <= next->Value()) break;
        next->SetLevel(next->Level() + 1);
    }
    otherSize = std::move(next);
}

// The default goes along, or what was paid for would end with the booster.
void ItemStorage::SetStorageLevel(int level) {
    size.SetLevel(size.Level() + level - StorageLevel());
    if (otherSize) otherSize->SetLevel(level);
}

bool ItemStorage::TryUpgrade(SceneObject* source, const Callback<>& onUpgrade) {
    if (!Size().CanUpgrade() || !owner->RemoveItems(UpgradePrice(), source)) return false;
    SetStorageLevel(StorageLevel() + 1);
    onUpgrade();
    OnStorageUpdate(*this, source);
    return true;
}

void ItemStorage::Reset(int level) {
    stacks.clear();
    otherSize.Reset();
    size.SetLevel(level);
}
