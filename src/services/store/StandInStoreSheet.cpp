/*
 * Shows what a purchase would bring, with its price, and holds one callback until the player
 * decides. Ask fills and uncovers nothing twice: it replaces the callback and the contents
 * together. Agree runs the callback after closing, while Close alone drops it.
 */
#include "services/store/StandInStoreSheet.h"

#include "economy/boosters/BoosterSettings.h"
#include "economy/boosters/ExVIP.h"
#include "engine/object/Fields.h"
#include "engine/ui/Text.h"
#include "presentation/effects/AudioController.h"
#include "services/bank/VirtualGood.h"
#include "ui/lists/GUIList.h"
#include "ui/lists/IconPrefab.h"

FIELDS(StandInStoreSheet, body, picturePlace, goods, boosters, price, openSound, buySound)
METHODS(StandInStoreSheet, Agree, Close)

void StandInStoreSheet::Ask(const VirtualGood& good, std::string_view priceText, Callback<> onAgreed) {
    agreed = std::move(onAgreed);
    Cover(*body);
    ShowGoods(good);
    price->SetText(priceText);
    AudioController::Play(openSound);
}

void StandInStoreSheet::ShowGoods(const VirtualGood& good) {
    DestroyNow(picture.Get());
    picture = good.Image ? &Instantiate(*good.Image, picturePlace.Get()) : nullptr;

    goods->Clear();
    for (int i = 0; const Item& item : good.GetItems()) goods->GetItem<IconPrefab>(i++)->ShowPlain(&item);

    std::string described;
    // One description to a line, with no break before the first. Goods without boosters hide the
    // text object altogether.
    for (const BoosterSettings* booster : ExVIP::GetBoosters(good))
        described += (described.empty() ? "" : "\n") + booster->Description();
    boosters->SetText(described);
    boosters->GetObject().SetActive(!described.empty());
}

void StandInStoreSheet::Agree() {
    // Copied first, because Close empties agreed. Closing before the call also leaves the sheet
    // free for a new question asked from within it.
    const Callback<> pay = agreed;
    Close();
    AudioController::Play(buySound);
    pay();
}

void StandInStoreSheet::Close() {
    agreed = nullptr;
    Uncover();
}
