#include "ui_widgets/dialogs/parts/UIDialogVideo.h"

#include "core/Messages.h"
#include "core/language/Language.h"
#include "core/text/ShortNumbers.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "services/ads/AdsVostek.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"
#include "ui_widgets/dialogs/UIDialog.h"

FIELDS(UIDialogVideo, Icon, CountText, WatchButton, Panel)

constexpr float SkippedMessageSeconds = 2.5f;

Item UIDialogVideo::ChooseReward(const ItemList& missing) {
    for (const Item& item : missing)
        if (item.Data() && !item.Data()->Settings().IsCurrency) return item;
    return {};
}

void UIDialogVideo::Init(UIDialog& dialog, const Element& record) {
    Offer offer = Expect<UIDialog::VideoButton>(record);
    const Item& reward = offer->Item;
    Icon->SetSprite(reward.Icon());
    CountText->SetText("x" + ToStringShortened(reward.Count()));

    Callback<bool> onComplete([dialog = Ref(&dialog), offer](bool watched) { Finish(dialog, offer, watched); });
    WatchButton->RemoveAllListeners();
    WatchButton->AddListener({this, [onComplete, offer] { AdsVostek::ShowRewardVideo(onComplete, offer->Text); }});
    Panel->SetActive(reward && reward.Id() != Item::CoinID() && AdsVostek::RewardVideoReady(offer->Text));
}

void UIDialogVideo::Finish(UIDialog* dialog, const Offer& offer, bool watched) {
    if (watched) {
        PlayerItems::Current()->AddItem(offer->Item, nullptr, ProcessMethod::NoCheck, DisplayType::Popup);
        offer->Action();
    } else {
        Messages::Show(Language::Get("ads_skipped"), SkippedMessageSeconds);
    }
    if (dialog) dialog->CloseIfShowing(offer);
}
