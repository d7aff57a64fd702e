#pragma once

#include "engine/object/Listening.h"
#include "ui/windows/WindowBase.h"

namespace Engine {
class Image;
class Text;
}
class GUIList;
class ModeSwitcher;
class OfferType;
class UITimeSlider;
class VirtualGood;

// The special offer that runs: its goods, both prices and the time that is left. It closes itself at the offer's end.
class UISuperOfferInterface : public WindowBase {
    OBJECT(UISuperOfferInterface, WindowBase)
public:
    void BuyOffer();

protected:
    bool TryOpen() override;
    void OnOpen() override;
    void OnClose() override;

private:
    void ShowPrices(const OfferType& offer);
    void ShowGoods(const VirtualGood& good);
    void ShowTimeLeft(const OfferType& offer, bool instant);
    void ClockTick();
    void OnOfferEnd(int64_t) { Close(); }
    void OnStoreAnswered();

    Ref<Text> oldPrice, newPrice;
    Ref<Text> saleText;  // its parent is the badge
    Ref<Text> countText;
    Ref<Image> icon;
    Ref<UITimeSlider> slider;
    Ref<GUIList> items;
    Ref<ModeSwitcher> modes;  // a look for each bundle that has one of its own, by its tag; the first serves the others
    Listening heard{this};
};
