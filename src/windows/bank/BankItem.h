#pragma once

#include "ui/lists/GUIItem.h"

namespace Engine {
class Image;
class Sprite;
}
class VirtualGood;

// A bundle of the bank, which a tap buys. It is blank until its Init, so that it can't sell what it held before.
class BankItem : public GUIItem {
    OBJECT(BankItem, GUIItem)
public:
    using GUIItem::Init;
    void Init(VirtualGood& bundle, Sprite* type, bool withAdsSticker);
    void Deinit() override;

    void OnClick();

    void OnEnable() override;
    void OnDisable() override;

private:
    void ShowPicture(const SceneObject* original);
    void ShowBadge(const SceneObject* original);
    void ShowBoosters();

    Ref<SceneObject> face;  // all that is seen
    Ref<Image> typeImage;
    Ref<Text> countText, priceText;
    Ref<SceneObject> itemContainer, bagePlace;
    Ref<SceneObject> adsSticker;
    Ref<SceneObject> boosters;  // what the bundle brings besides its items
    Ref<Text> boosterName, boosterText;

    Ref<VirtualGood> good;
    Ref<SceneObject> itemObject, currentBadge;
};
