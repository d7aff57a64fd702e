/*
 * Shows one bundle with its picture, price, badge and boosters, and turns a tap into a purchase or
 * a message. Init stores the bundle before the parts that read it are filled, and reveals the face
 * last; Deinit forgets the bundle and hides the face. The price and the terms can be renewed alone
 * through ShowTerms, while a tap works out the terms again for itself.
 */
#include "windows/bank/BankItem.h"

#include "economy/boosters/BoosterSettings.h"
#include "economy/boosters/ExVIP.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "presentation/switching/ModeSwitcher.h"
#include "services/bank/VirtualGood.h"
#include "services/store/IAPWrapper.h"
#include "ui/bars/CounterNumber.h"
#include "ui_widgets/messages/SoaringText.h"
#include "windows/bank/UIBank.h"

FIELDS(BankItem, face, typeImage, countText, priceText, terms, itemContainer, bagePlace, adsSticker, boosters,
       boosterName, boosterText, plus)

static void PlaceIn(SceneObject& place, SceneObject& object) {
    // The parent comes first, since the position and the scale are meant relative to it.
    object.SetParent(&place);
    object.SetLocalPosition(Vector3(0));
    object.SetLocalScale(Vector3(1));
}

void BankItem::Init(VirtualGood& bundle, Sprite* type, bool withAdsSticker) {
    GUIItem::Init();
    good = &bundle;
    ShowPicture(bundle.Image);
    typeImage->SetSprite(type);
    ShowTerms();
    countText->SetText(GroupedNumber(bundle.Amount()));
    if (adsSticker) adsSticker->SetActive(withAdsSticker);
    ShowBadge(bundle.Sticker);
    ShowBoosters();
    face->SetActive(true);
}

void BankItem::Deinit() {
    GUIItem::Deinit();
    // With no bundle, OnClick and ShowTerms return at once.
    good = nullptr;
    face->SetActive(false);
}

// Whatever the container holds is removed, not only the last picture. The loop needs DestroyNow:
// it reads the child list again each time and would not end if the child stayed there.
void BankItem::ShowPicture(const SceneObject* original) {
    while (!itemContainer->Children().empty()) DestroyNow(itemContainer->Children().back());
    itemObject = original ? &Instantiate(*original, itemContainer.Get()) : nullptr;
    if (itemObject) PlaceIn(*itemContainer, *itemObject);
}

void BankItem::ShowBadge(const SceneObject* original) {
    // A badge of the same name is kept and only put in place again. After a removal, the check
    // below relies on the reference reading as empty.
    if (currentBadge && (!original || currentBadge->Name() != original->Name())) DestroyNow(currentBadge.Get());
    if (!original) return;
    if (!currentBadge) currentBadge = &Instantiate(*original, bagePlace.Get());
    PlaceIn(*bagePlace, *currentBadge);
}

void BankItem::ShowBoosters() {
    const std::vector<BoosterSettings*> kinds = ExVIP::GetBoosters(*good);
    boosters->SetActive(!kinds.empty());
    plus->SetActive(!kinds.empty());
    if (kinds.empty()) return;
    // Only the first booster is described, with the title of its first bonus; a bundle with two
    // boosters shows nothing of the second.
    const BoosterSettings& kind = *kinds.front();
    boosterName->SetText(kind.Bonuses.empty() ? "" : kind.Bonuses.front()->Title());
    boosterText->SetText(kind.Description());
}

BankItem::Terms BankItem::PresentTerms() const {
    // Ownership is asked first, so an owned bundle reads as Owned even when it can't be purchased.
    if (ExVIP::IsOwned(*good)) return Terms::Owned;
    return good->CanPurchase && !IAPWrapper::WaitsAlone(good->ShopTag()) ? Terms::ForSale : Terms::NotForSale;
}

void BankItem::ShowTerms() {
    if (!good) return;
    priceText->SetText(good->PriceText());
    terms->SetMode(PresentTerms());
}

void BankItem::OnClick() {
    if (!good) return;
    // The terms are computed at the tap, so a change since the tile was drawn still counts.
    switch (PresentTerms()) {
    case Terms::ForSale: return UIBank::Buy(good);
    case Terms::Owned: return SoaringText::ShowTag("bank_owned_text");
    case Terms::NotForSale:
        // Two causes share this mode: if the bundle can be purchased, it is the store that waits;
        // otherwise it isn't for sale.
        return SoaringText::ShowTag(good->CanPurchase ? "store_waits_at_home" : "store_not_for_sale");
    }
}

// Paired with OnDisable, so that hiding and showing the tile doesn't pile up handlers for one tap.
void BankItem::OnEnable() { GetComponent<Button>()->OnClick.Add<&BankItem::OnClick>(this); }
void BankItem::OnDisable() { GetComponent<Button>()->RemoveAllListeners(); }
