/*
 * Binds a ResourceIndicator to one storage, found by StorageTag once the player has loaded, and
 * redraws the bar on storage and booster events. Values and totals passed in are replaced by the
 * stored amount. The first key shows icon and bar, and the end of the last one starts the wait
 * that hides them.
 */
#include "ui/counters/StorageIndicator.h"

#include "economy/boosters/VIP.h"
#include "engine/object/Fields.h"
#include "engine/ui/Image.h"
#include "presentation/switching/ModeSwitcher.h"
#include "state/items/PlayerItems.h"
#include "ui/bars/UIValueSlider.h"

FIELDS(StorageIndicator, StorageTag, modeSwitcher)

static constexpr float LingerSeconds = 2.5f, LastPulseSeconds = 0.8f;

void StorageIndicator::OnWake() {
    Base::OnWake();
    VIP::OnVIPBoosterActiveChanged.AddOnce<&StorageIndicator::OnBoosterUpdate>(this);
    ItemStorage::OnStorageUpdate.AddOnce<&StorageIndicator::OnStorageUpdate>(this);
    Player::OnLoaded.AddOnce<&StorageIndicator::OnPlayerLoaded>(this);
    if (slider) slider->Set(0, 0, false);
    BindWhenLoaded();
}

void StorageIndicator::Init(std::string_view storageTag) {
    StorageTag = storageTag;
    BindWhenLoaded();
}

// Not by Loaded(), which is still false for a while after the event that it would then have missed.
void StorageIndicator::BindWhenLoaded() {
    // With no player yet, nothing is bound here; the OnLoaded subscription made in OnWake does it
    // later.
    if (Player* player = Player::Current())
        player->WhenLoaded(this, [this, player] { OnPlayerLoaded(*player, false); });
}

void StorageIndicator::OnPlayerLoaded(Player& player, bool) {
    if (!Player::IsCurrent(&player)) return;
    targetStorage = &PlayerItems::Get(&player)->GetStorage(StorageTag);
    if (icon) icon->SetSprite(targetStorage->StorageIcon());
    OnStorageUpdate(*targetStorage, nullptr);
}

void StorageIndicator::OnStorageUpdate(ItemStorage& storage, SceneObject*) {
    // Until a storage is bound the target is null, so no update passes.
    if (&storage != targetStorage.Get()) return;
    // An unlimited storage shows a full bar, 1 of 1.
    if (slider && storage.Unlimited()) slider->Set(1, 1, true);
    else if (slider) slider->Set(storage.CurrentAmount(), storage.MaxCapacity(), false);
    SetMode(storage.Unlimited() ? StorageMode::Unlimited : StorageMode::Normal);
}

void StorageIndicator::OnBoosterUpdate() {
    if (targetStorage) OnStorageUpdate(*targetStorage, nullptr);
}

// The bar follows the target, which a hidden change may have left behind.
void StorageIndicator::SetValue(double) {
    SetTargetValue(StoredAmount(), 0);
    Base::SetValue(StoredAmount());
}

double StorageIndicator::StoredAmount() const { return targetStorage ? targetStorage->CurrentAmount() : 0; }

StorageIndicator::StorageMode StorageIndicator::Mode() const {
    return modeSwitcher ? StorageMode(modeSwitcher->Mode()) : StorageMode::Normal;
}

void StorageIndicator::SetMode(StorageMode mode) {
    if (modeSwitcher) modeSwitcher->SetMode(mode);
}

// Coming and going

void StorageIndicator::AnimationStart(const Object& key, double, int stepCount) {
    // The caller's total is dropped for the stored amount, so that every key heads for the same
    // target.
    Base::AnimationStart(key, StoredAmount(), stepCount);
}

void StorageIndicator::OnAnimationStart() {
    // A wait left from the last animation would hide the icon in the middle of this one.
    closeTimeoutRoutine.Stop();
    IconEnable(true);
}

void StorageIndicator::OnAnimationEnd() {
    Base::OnAnimationEnd();
    StartRoutine(closeTimeoutRoutine, CloseTimeout());
}

Routine StorageIndicator::CloseTimeout() {
    co_await Seconds(LingerSeconds);
    IconEnable(false);
}

void StorageIndicator::Pulse() {
    // A pulse can come through ValueTweenProgress without a key, and then OnAnimationStart has not
    // shown the icon.
    IconEnable(true);
    Base::Pulse();
}

void StorageIndicator::FinalPulse() {
    IconEnable(true);
    FinalPulse(LastPulseSeconds);
}

void StorageIndicator::ColorTweenerOnFinished() {
    Base::ColorTweenerOnFinished();
    // With a colour tween the icon thus goes when the final flash of 0.8 seconds ends, before the
    // wait of 2.5 seconds is over.
    IconEnable(false);
}

void StorageIndicator::IconEnable(bool enable) {
    Base::IconEnable(enable);
    if (slider) slider->GetObject().SetActive(enable);
}
