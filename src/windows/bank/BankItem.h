#pragma once

#include "ui/lists/GUIItem.h"

namespace Engine {
class Image;
class Sprite;
}
class ModeSwitcher;
class VirtualGood;

// A bundle of the bank, which a tap buys, or tells why it can't be bought. It is blank until its Init, so that it can't
// sell what it held before.
class BankItem : public GUIItem {
    OBJECT(BankItem, GUIItem)
public:
    enum class Terms { ForSale, Owned, NotForSale };

    using GUIItem::Init;
    void Init(VirtualGood& bundle, Sprite* type, bool withAdsSticker);
    void Deinit() override;

    void ShowTerms();
    void OnClick();

    void OnEnable() override;
    void OnDisable() override;

private:
    Terms PresentTerms() const;
    void ShowPicture(const SceneObject* original);
    void ShowBadge(const SceneObject* original);
    void ShowBoosters();

    Ref<SceneObject> face;  // all that is seen
    Ref<Image> typeImage;
    Ref<Text> countText, priceText;
    Ref<ModeSwitcher> terms;  // with the modes of that name
    Ref<SceneObject> itemContainer, bagePlace;
    Ref<SceneObject> adsSticker;
    Ref<SceneObject> boosters;  // what the bundle brings besides its items
    Ref<Text> boosterName, boosterText;
    Ref<SceneObject> plus;  // beside the items that a booster brings, which could be taken for its price

    Ref<VirtualGood> good;
    Ref<SceneObject> itemObject, currentBadge;
};
