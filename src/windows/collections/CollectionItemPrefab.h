#pragma once

#include "ui_widgets/tiles/ItemPrefab.h"

class ModeSwitcher;

// An item of a collection with its held count, and a button to buy one while the player has none.
class CollectionItemPrefab : public ItemPrefab {
    OBJECT(CollectionItemPrefab, ItemPrefab)
public:
    enum class Modes : uint8_t { None, Ready };

    // These take the place of the base's forms, whose flag says the opposite. The text is always the count.
    void Init(const ItemData* kind, bool hide);
    void Init(const ItemData* kind, Color color, bool hide, bool useFontColorSettings);

    Modes Mode() const;
    void SetMode(Modes value);
    bool hasItem() const { return OwnedCount(EntryID()) > 0; }
    void BuyItem();

private:
    using ItemPrefab::Init;

    Ref<Engine::Image> twin;  // repeats the icon
    Ref<ModeSwitcher> modes;
    Ref<Button> BuyButton;
};
