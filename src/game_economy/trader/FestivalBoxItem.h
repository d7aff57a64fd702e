#pragma once

#include "engine/ui/PointerEvent.h"
#include "game_economy/trader/EntityTrader.h"
#include "ui/lists/GUIItem.h"

namespace Engine {
class Button;
class Image;
class Text;
}
class ModeSwitcher;
class UINewFestivalInterface;

// A row of the trader's window: goods on offer, a slot for goods to sell, or the offer of one more of either.
class FestivalBoxItem : public GUIItem, public IClickHandler {
    OBJECT(FestivalBoxItem, GUIItem)
public:
    // The modes of its switcher. No row ever takes Timer.
    enum class Mode { Empty, Selected, Buy, Sold, Slot, Timer, Ready };

    Ref<UINewFestivalInterface> Owner;

    Mode CurrentMode() const { return currentMode; }
    const Item& MyItem() const { return myItem; }

    void ShowEmpty();
    void ShowLoaded(const Item& item);
    void ShowCoin(const Item& item) { ShowLoaded(item); }
    void ShowBuy(const EntityTrader::ItemFlagged& item);
    void ShowSlotBuy(bool isSellSlot);

    void OnTap();
    void DoUnload();
    void DoPromote() {}

    void OnPointerClick(PointerEvent&) override { OnTap(); }
    void OnWake() override;
    void OnEnable() override { StopAllRoutines(); }

private:
    void Show(Mode mode, const Item& item);
    void SetPrice(const Item& price);
    void ShowGoods();
    void PickGoods();
    void AcceptItem();

    // The picker's questions.
    static double ItemLimiter(const EntityTrader* trader, const ItemData& kind);
    static Item GetPrice(const EntityTrader* trader, const Item& item);
    static double LoadedCount(const UINewFestivalInterface* owner, const ItemData& kind, const Item& target);

    Ref<Text> priceText, bottomText, countText;
    Ref<Image> priceIcon, itemIcon;
    Ref<Button> unloadButton;
    Ref<ModeSwitcher> modeSwitcher;

    Mode currentMode = Mode::Empty;
    Item myItem;
};
