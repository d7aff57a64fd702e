/*
 * Shows a place as a picture, as empty or as for sale; Show sets each of these parts every time,
 * so nothing is left from an earlier use.
 */
#include "windows/recipes/TaskItem.h"

#include "engine/object/Fields.h"
#include "engine/system/Strings.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

FIELDS(TaskItem, emptyText, priceText, image, OpenClotButton)

void TaskItem::Init(Sprite* sprite) { Show(sprite, false); }

void TaskItem::Init(Callback<> onClick, int price) {
    Show(nullptr, true);
    // Otherwise a second Init would leave the earlier callback on the button too.
    OpenClotButton->RemoveAllListeners();
    OpenClotButton->AddListener(std::move(onClick));
    if (priceText) priceText->SetText(ToText(price));
}

void TaskItem::Show(Sprite* sprite, bool forSale) {
    Init();
    OpenClotButton->GetObject().SetActive(forSale);
    emptyText->GetObject().SetActive(!sprite && !forSale);
    image->GetObject().SetActive(sprite);
    image->SetSprite(sprite);
}
