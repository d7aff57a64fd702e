/*
 * Shows what one booster gives in a label whose box follows whether that booster is held. Each
 * enabling reads the state anew, fills the texts and listens for changes, which CheckState takes
 * up until OnDisable stops it. SetEnable switches the component and its object together.
 */
#include "windows/collections/CollectionBonusController.h"

#include "core/language/Language.h"
#include "core/time/Delay.h"
#include "economy/boosters/DecorBonusAbility.h"
#include "economy/boosters/VIP.h"
#include "engine/anim/Animator.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "state/entities/EntityData.h"

FIELDS(CollectionBonusController, entityData, bonus, box, animator, Header, Description, icon, pattern, BonusValue)
METHODS(CollectionBonusController, Trigger)

static constexpr std::string_view ShowParameter = "Show";

EntityData* CollectionBonusController::GetEntityData() const { return entityData; }

void CollectionBonusController::SetEnable(bool value) {
    SetEnabled(value);
    // Hiding takes effect at once; only showing waits for Delay.
    if (!value) return GetObject().SetActive(false);
    // It may have been switched off again by then.
    Delay::Call({this, [this] { GetObject().SetActive(IsEnabled()); }});
}

void CollectionBonusController::Trigger() { animator->SetBool(ShowParameter, !animator->GetBool(ShowParameter)); }

void CollectionBonusController::CheckState(BoosterType type, bool active) {
    // The event reports each type of booster, and this label follows just one.
    if (type != bonus) return;
    // Losing one of several levels leaves the booster held.
    box->SetActive(active || VIP::BoosterIsUnlocked(bonus));
    Fill();
}

void CollectionBonusController::OnEnable() {
    const bool held = VIP::BoosterIsUnlocked(bonus);
    box->SetActive(held);
    // Without the booster nothing is filled or listened for until the component is enabled again.
    if (!held) return;
    Fill();
    VIP::OnVIPBoosterActiveChanged.AddOnce<&CollectionBonusController::CheckState>(this);
}

void CollectionBonusController::OnDisable() {
    VIP::OnVIPBoosterActiveChanged.Remove<&CollectionBonusController::CheckState>(this);
    // One that only went with its window comes back with it.
    if (!IsEnabled()) GetObject().SetActive(false);
}

void CollectionBonusController::Fill() {
    const auto* info = VIP::GetBonusInfo<DecorBonusAbility>(bonus);
    // A booster without such a bonus leaves the texts as they were.
    if (!info) return;
    Header->SetText(entityData ? Language::Get(entityData->Name()) : info->Title());
    Description->SetText(info->Description());
    // With the default pattern a percentage of 15 reads "+15%".
    BonusValue->SetText(Format(pattern, info->CurrentPercent()));
    if (icon) icon->SetSprite(entityData ? entityData->icon.Get() : info->Icon());
}
