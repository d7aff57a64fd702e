/*
 * Shows a subcategory's icon and hands presses on its two arrows to the callbacks from Init,
 * listening only while it is enabled.
 */
#include "windows/shop/ShopSubCategoryItem.h"

#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"

FIELDS(ShopSubCategoryItem, next, prev, image, mask)

void ShopSubCategoryItem::Init(Sprite* icon, Callback<> onNext, Callback<> onPrev) {
    image->SetSprite(icon);
    onClickNext = std::move(onNext);
    onClickPrev = std::move(onPrev);
}

void ShopSubCategoryItem::ElementsActive(bool shown) {
    GetObject().SetActive(shown);
    if (mask) mask->GetObject().SetActive(shown);
}

Button* ShopSubCategoryItem::NextButton() const { return next; }

void ShopSubCategoryItem::OnEnable() {
    // The lambda reads the member at the moment of the press, so Init may replace the callbacks
    // while the arrows are connected.
    next->AddListener({this, [this] { onClickNext(); }});
    prev->AddListener({this, [this] { onClickPrev(); }});
}

void ShopSubCategoryItem::OnDisable() {
    for (Button* arrow : {next, prev})
        if (arrow) arrow->RemoveAllListeners();
}
