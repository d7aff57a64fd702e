/*
 * Plays a site's sounds: on purchase the general one at once and the kind's own half a second
 * later, on unpacking the authored one after its own delay.
 */
#include "entities/construction/SiteSounds.h"

#include "camera/sound/Sound.h"
#include "camera/sound/SoundManager.h"
#include "core/time/Delay.h"
#include "economy/shop/ComponentShopData.h"
#include "presentation/effects/AudioController.h"
#include "state/entities/EntityData.h"

static constexpr float KindSoundDelay = 0.5f;

// The call has no owner: the site is often gone before the sound is due.
static void Play(std::string_view sound, float delay) {
    if (Trim(sound).empty()) return;
    // A delayed call carries its own copy of the name, since the text behind the view may be gone
    // by then.
    if (delay <= 0) AudioController::Play(sound);
    else Delay::CallIn(Callback<>([sound = std::string(sound)] { AudioController::Play(sound); }), delay);
}

void SiteSounds::PlayPurchase(const EntityData& kind) const {
    if (Sound* purchase = SoundManager::SoundPurchase()) purchase->Play();
    if (auto* shop = kind.GetData<ComponentShopData>()) Play(shop->SoundOnPurchase(), KindSoundDelay);
}

void SiteSounds::PlayUnpacking() const { Play(soundOnUnpack, soundOnUnpackDelay); }
