/*
 * Offers an item for a watched video. Init decides whether the panel shows, Watch starts the
 * video, and Finish gives the reward, runs the offer's action and closes the dialog if it still
 * shows this offer. The two static choosers pick the item beforehand from what is missing.
 */
#include "ui_widgets/dialogs/parts/UIDialogVideo.h"

#include "core/text/ShortNumbers.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "services/ads/AdsVostek.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"
#include "ui_widgets/dialogs/UIDialog.h"
#include "ui_widgets/messages/SoaringText.h"

FIELDS(UIDialogVideo, Icon, CountText, WatchButton, Panel)

Item UIDialogVideo::ChooseReward(const ItemList& missing) {
    // Order decides: of a currency followed by two goods, the first of the goods is returned with
    // its whole missing count.
    for (const Item& item : missing)
        if (item.Data() && !item.Data()->Settings().IsCurrency) return item;
    return {};
}

void UIDialogVideo::Init(UIDialog& dialog, const Element& record) {
    Offer offer = Expect<UIDialog::VideoButton>(record);
    const Item& reward = offer->Item;
    Icon->SetSprite(reward.Icon());
    CountText->SetText("x" + ToStringShortened(reward.Count()));

    WatchButton->RemoveAllListeners();
    WatchButton->AddListener({this, [this, &dialog, offer] { Watch(dialog, offer); }});
    Panel->SetActive(reward && reward.Id() != Item::CoinID() && AdsVostek::RewardVideoReady(offer->Text));
}

// The video may have been used up since the dialog opened.
void UIDialogVideo::Watch(UIDialog& dialog, const Offer& offer) {
    if (!AdsVostek::RewardVideoReady(offer->Text)) return Panel->SetActive(false);
    // The callback holds the dialog and the offer but not this part, which may show another record
    // by the time the video ends.
    Callback<bool> onComplete([dialog = Ref(&dialog), offer](bool watched) { Finish(dialog, offer, watched); });
    AdsVostek::ShowRewardVideo(onComplete, offer->Text);
}

void UIDialogVideo::Finish(UIDialog* dialog, const Offer& offer, bool watched) {
    if (watched) {
        // The item is added before the action runs, so the action already finds it among the
        // player's items.
        PlayerItems::Current()->AddItem(offer->Item, nullptr, ProcessMethod::NoCheck, DisplayType::Popup);
        offer->Action();
    } else {
        SoaringText::ShowTag("ads_skipped");
    }
    // A skipped video closes the dialog too.
    if (dialog) dialog->CloseIfShowing(offer);
}

Item UIDialogVideo::RewardToward(const ItemList& price) {
    Item missing = ChooseReward(PlayerItems::Current()->NotEnought(price));
    // If 5 are missing the offer is still for 1; with nothing suitable missing it is an empty
    // item.
    return missing ? Item(missing.Id(), 1) : nullptr;
}
