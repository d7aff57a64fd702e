/*
 * Plays the offerwall's service on a desktop, with answers that come after a short wait as from a
 * network. The account of balance and finished offers is read from its file for each operation and
 * written back after a change, so nothing of it is held in memory. Doing an offer credits the
 * account, closes the sheet and reports the gain; the game then spends it here.
 */
#include "services/offerwall/StandInOfferwall.h"

#include "core/language/Language.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/system/Disk.h"
#include "engine/system/Json.h"
#include "engine/system/Log.h"
#include "presentation/effects/AudioController.h"
#include "services/offerwall/StandInOffer.h"
#include "ui/lists/GUIList.h"

FIELDS(StandInOfferwall::Offer, name, icon, gems)
FIELDS(StandInOfferwall, body, list, openSound, closeSound, doneSound, offers)
METHODS(StandInOfferwall, Close)

namespace {

constexpr float answerSeconds = 0.5f, contentSeconds = 1;

// What the service knows of this player.
struct Account {
    int balance = 0;
    std::set<std::string> done;

    static Disk::Path File() { return Disk::SaveFolder() / StandInOfferwall::FileName; }

    static Account Read() {
        const JsonObject json = JsonObject::FromJson(Disk::Read(File()).value_or(""));
        Account account{json.GetWithin("balance", 0, 0, 1'000'000), {}};
        for (const JsonValue& name : json.GetArray("done")) account.done.emplace(name.AsText());
        return account;
    }

    void Write() const {
        JsonArray names;
        for (const std::string& name : done) names.Add(name);
        if (!Disk::Write(File(), JsonObject{{"balance", balance}, {"done", names}}.ToJson()))
            Log::Warning(Format("Can't write {0}", File().string()));
    }
};

}

void StandInOfferwall::OnWake() {
    // A port that is already there stays.
    if (!Current) Current = this;
}

void StandInOfferwall::Connect(const std::string&) {
    CallTimeout([] { Tell(OnConnected); }, answerSeconds);
}

void StandInOfferwall::RequestBalance() {
    // The balance is read when the answer is due, so what is spent within that half second is
    // already taken off.
    CallTimeout([] { Tell(OnBalance, "gems", Account::Read().balance); }, answerSeconds);
}

void StandInOfferwall::Spend(int amount) {
    Account account = Account::Read();
    // Never below zero: spending 8 of 5 leaves 0.
    account.balance = std::max(account.balance - amount, 0);
    account.Write();
}

// None for a player who has done everything. What was loaded stays, so that his button still leads somewhere.
void StandInOfferwall::RequestContent(const std::string& placement) {
    const Account account = Account::Read();
    // Also true of an empty list of offers, which therefore never has content.
    if (std::ranges::all_of(offers, [&](const Offer& offer) { return account.done.contains(offer.name); })) return;
    CallTimeout([this, placement] { loaded.insert(placement); }, contentSeconds);
}

void StandInOfferwall::ShowContent(const std::string&) {
    // Filled anew at each showing, since offers may have been done since the last.
    List();
    Cover(*body);
    AudioController::Play(openSound);
}

void StandInOfferwall::List() {
    const Account account = Account::Read();
    // The rows' callbacks refer to elements of the offers, so that vector must not change while
    // the rows are in use.
    list->Clear();
    for (int i = 0; const Offer& offer : offers)
        list->GetItem<StandInOffer>(i++)->Init(offer.icon, Language::Get(offer.name), offer.gems,
                                               account.done.contains(offer.name),
                                               {this, [this, &offer] { Do(offer); }});
}

// Like a real one, it reports a credit twice: as earned, and as the balance. It makes way for what the game shows then.
void StandInOfferwall::Do(const Offer& offer) {
    Account account = Account::Read();
    // An offer that is already in the account credits nothing, even if its button is pressed
    // again.
    if (!account.done.insert(offer.name).second) return;
    account.balance += offer.gems;
    // Written before anything is told, because Spend and the balance request read the file again.
    account.Write();
    AudioController::Play(doneSound);
    Uncover();
    // For 5 gems, listeners hear 5 as earned, and half a second later the balance: 0 if the game
    // has spent them by then, 5 if it hasn't.
    Tell(OnEarned, "gems", offer.gems);
    RequestBalance();
}

void StandInOfferwall::Close() {
    Uncover();
    AudioController::Play(closeSound);
}
