/*
 * Lists the current player's tourists against the centre's capacity, and offers to raise that
 * capacity. OnOpen takes hold of the centre and listens to it, so an upgrade or an arrival fills
 * the list again while the window is open; OnClose lets go of both. The purchase itself runs
 * later, from the confirm button of a dialog.
 */
#include "tourists/windows/UITouristCenter.h"

#include "core/language/Language.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "state/entities/EntityData.h"
#include "state/entities/PlayerEntities.h"
#include "state/player/Player.h"
#include "tourists/tourists/EntityTourist.h"
#include "tourists/tourists/EntityTouristController.h"
#include "ui/requests/GUIController.h"
#include "ui/scrolling/PooledScrollPanel.h"
#include "ui/text/LocalizedText.h"

FIELDS(UITouristCenter, list, touristCount, upgradeButton, emptyNote, emptyLine)

bool UITouristCenter::TryOpen() {
    return EntityTouristController::Current() && Player::IsAtHome() && WindowBase::TryOpen();
}

void UITouristCenter::OnOpen() {
    centre = EntityTouristController::Current();
    if (!centre) return Close();
    heard.To<&Self::CloseAll>(centre->OnThisEntityDestroy);
    heard.To<&Self::OnUpgraded>(centre->Capacity.OnUpgrade);
    heard.To<&Self::OnArrived>(centre->OnArrived);
    upgradeButton->AddListener({this, [this] {
                                    if (centre) Upgrade(*centre);
                                }});
    Refresh(true);
}

void UITouristCenter::OnClose() {
    // OnOpen adds its listener each time, so one left behind would offer the upgrade twice after
    // the next opening.
    upgradeButton->RemoveAllListeners();
    heard.Stop();
    centre = nullptr;
}

// Temporary tourists are left out of both the list and the count. Only opening asks to start from
// the top; later refreshes pass false.
void UITouristCenter::Refresh(bool fromTop) {
    if (!centre) return;
    std::vector<Ref<EntityTourist>> tourists;
    for (EntityTourist* tourist : PlayerEntities::Current()->GetEntities<EntityTourist>())
        if (!tourist->IsTemporary()) tourists.push_back(tourist);

    touristCount->SetText(Format("{0}/{1}", tourists.size(), centre->Capacity.Value()));
    upgradeButton->GetObject().SetActive(centre->Capacity.CanUpgrade());
    emptyNote->SetActive(tourists.empty());
    emptyLine->SetKey(std::string(centre->ArrivalNews()));
    list->Set(tourists, fromTop);
}

void UITouristCenter::Upgrade(EntityTouristController& of) { OfferUpgrade(of, of.Capacity); }

void UITouristCenter::OfferUpgrade(EntityTouristController& centre, UpgradeableValue& value) {
    // Runs after this method has returned and holds references, so the value has to be a member of
    // the centre that the callback is tied to.
    auto buy = [&centre, &value] { value.TryUpgrade(centre.ViewGameObject(), {}, {}, true); };
    GUIController::ShowDialog(Language::Get(centre.GetEntityData().Name()),
                              {GUIController::AddItemsListBuy("", value.UpgradePrice(value.Level())),
                               GUIController::AddButtonConfirm({&centre, buy})});
}
