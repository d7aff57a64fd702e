/*
 * Gives items after each interstitial that was shown, and holds their effects back until the
 * dialog is answered. The effects wait in unshownGains, which every way out of the dialog empties
 * through PlayGains.
 */
#include "services/ads/InterstitialReward.h"

#include "engine/object/Fields.h"
#include "services/ads/InterstitialsVostek.h"
#include "ui_widgets/dialogs/UIDialog.h"
#include "windows/bank/UIBank.h"

FIELDS(InterstitialReward, rewardItems, title, message, button)

void InterstitialReward::OnStart() {
    if (rewardItems.empty()) return;
    InterstitialsVostek::OnInterShown.AddOnce<&Self::OnInterShown>(this);
    WindowBase::OnClosed.AddOnce<&Self::OnWindowClosed>(this);
}

void InterstitialReward::OnInterShown(bool ok, const std::string&, const std::string&) {
    if (!ok) return;
    // Gains of an earlier interstitial may still wait; the assignment below would overwrite them.
    PlayGains();
    // The items are added at once. Only the effects raised between Begin and End are kept for
    // later.
    PlayerItems::EffectDelayBegin();
    PlayerItems::Current()->AddItems(rewardItems, nullptr, ProcessMethod::NoCheck, DisplayType::Drop);
    unshownGains = PlayerItems::EffectDelayEnd();
    UIDialog::Show(title.Text(),
                   {UIDialog::AddItemsList(message.Text(), rewardItems),
                    UIDialog::AddButtonDefault(button.Text(), {this, [this] { LeadToBank(); }})},
                   {this, [this] { PlayGains(); }});
}

// Another request may have taken the dialog's place, and ours then gets no answer.
void InterstitialReward::OnWindowClosed(WindowBase& window) {
    // The closing of any dialog counts, not just of this one.
    if (dynamic_cast<UIDialog*>(&window)) PlayGains();
}

// The exchange empties the stack first, so the button, the dialog's answer and its closing may all
// come here, and the effects play once.
void InterstitialReward::PlayGains() { PlayerItems::EffectDelayExecute(std::exchange(unshownGains, {})); }

void InterstitialReward::LeadToBank() {
    PlayGains();
    if (auto* bank = WindowBase::GetElement<UIBank>()) bank->Open(Item::GemID(), /*adsSticker*/ true);
}
