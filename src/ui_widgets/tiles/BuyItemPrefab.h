#pragma once

#include "ui_widgets/tiles/MarkedItemPrefab.h"

// A needed item with a button that buys what is missing for premium currency. For a currency it leads to the bank.
class BuyItemPrefab : public MarkedItemPrefab {
    OBJECT(BuyItemPrefab, MarkedItemPrefab)
public:
    enum class ItemMode : uint8_t { TaskComplete, TaskNotComplete, Currency };

    using MarkedItemPrefab::Init;
    void Init(const DatabaseEntry* entry, Color color, std::string_view text, bool isActive,
              bool useFontColorSettings) override;
    // The action runs when the shortage has been bought; the payment is shown from the source.
    void Init(const Item& item, Callback<> buyAction, SceneObject* source);

    void BuyItem();
    void ChooseMode(const ItemData* kind, bool isComplete);
    void ShowMark(float delay) override;

    ItemMode Mode() const { return ItemMode(ModeIndex()); }
    void SetMode(ItemMode value) { SetModeIndex(int(value)); }

    void OnWake() override;

protected:
    void Recount(double owned) override;

private:
    Ref<Button> BuyItemButton, BuyItemAltButton;
    Ref<Engine::Text> Price;
    Ref<Engine::Text> Shortage;  // of a currency, whose tile shows only what is needed

    double buyCount = 0;
    Ref<SceneObject> buyObject;
    Callback<> onBuy;
};
