/*
 * Fills a button with a game's name, picture and promised reward, and passes clicks to
 * BannerRouter. Show stores game and promo, waits for LoadTexture, then lists the rewards. Both
 * are static coroutines that hold the button by Ref, because after a co_await it may be gone or
 * show another promo; myPromo tells whether a call is still the current one.
 */
#include "services/promotion/BannerButton.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/Text.h"
#include "presentation/effects/GifSprite.h"
#include "services/promotion/BannerRouter.h"
#include "services/promotion/LoadedGif.h"
#include "services/promotion/LoadedPromo.h"
#include "ui/lists/GUIList.h"
#include "ui/lists/IconPrefab.h"

FIELDS(BannerButton, text, img, rewardsList, gif, maxRewardsListed, noRewardMode)
METHODS(BannerButton, Click)

void BannerButton::Click() { BannerRouter::Click(myGame, myPromo); }

void BannerButton::OnDisable() {
    if (rewardsList) rewardsList->Clear();
}

Task<> BannerButton::Show(Ref<BannerButton> button, Ref<GamePromo> game, Ref<LoadedBase> promo) {
    button->myGame = game;
    button->myPromo = promo;
    if (button->text) button->text->SetText(game ? game->Name : "");
    if (!game || !promo) co_return;
    co_await button->GetTexture();
    if (button && game && button->myPromo == promo) button->ShowRewards();
}

void BannerButton::ShowRewards() {
    if (!rewardsList) return;
    rewardsList->Clear();
    const ItemList rewards = BannerRouter::Instance() ? BannerRouter::Instance()->GetInstallRewards() : ItemList();
    // A game that is already on the device promises nothing here, even while its reward is still
    // to be paid.
    const bool promised = myGame->CanBeRewarded() && !rewards.empty() && !myGame->Installed;
    rewardsList->GetObject().SetActive(promised);
    if (noRewardMode) noRewardMode->SetActive(!promised);
    if (!promised) return;
    // Zero or less means no limit. With a limit of 3, five rewards show the first 3, and two
    // rewards show both.
    const size_t most = maxRewardsListed > 0 ? size_t(maxRewardsListed) : rewards.size();
    for (int i = 0; const Item& item : std::span(rewards).first(std::min(most, rewards.size())))
        rewardsList->GetItem<IconPrefab>(i++)->ShowPlain(&item);
}

void BannerButton::CheckGif() {
    if (!gif) gif = GetComponent<GifSprite>();
    if (gif) gif->image = img;
}

// The picture before it goes at once: nobody is to see it under the new name.
Task<> BannerButton::LoadTexture(Ref<BannerButton> button) {
    const Ref<LoadedBase> promo = button->myPromo;
    const bool isGif = promo && promo->format == PromoFormat::gif;
    if (isGif) button->CheckGif();
    // Done for a still picture too, as the gif of the promo before may still be playing.
    if (button->gif) {
        button->gif->Stop();
        button->gif->SetEnabled(false);
    }
    button->img->SetTexture(nullptr);

    auto* still = dynamic_cast<LoadedPromo*>(promo.Get());
    auto* animated = dynamic_cast<LoadedGif*>(promo.Get());
    if (!isGif && still) {
        const Ref<Texture> picture = co_await still->GetTextureAsync();
        // If the promo has changed during the wait, this picture is dropped, so a slow older load
        // can't replace a newer one.
        if (button && button->myPromo == promo) button->img->SetTexture(picture);
    } else if (isGif && !button->gif) {
        Log::Error("Gif not attached in " + button->GetObject().Name());
    } else if (isGif && animated) {
        const Gif::Frames frames = co_await animated->GetTexturesAsync();
        // Without frames the image stays empty and the gif stays switched off.
        if (!button || button->myPromo != promo || !frames) co_return;
        button->img->SetTexture(frames->front().texture);
        button->gif->Textures = frames;
        button->gif->SetEnabled(true);
        button->gif->Play();
    }
}
