/*
 * Follows the special offer by its events: beginning and refresh show the object, the end hides
 * it, and the clock's tick writes the time that is left. A beginning is a refresh that also opens
 * the offer's window. Ticks are heard only while the object is enabled.
 */
#include "windows/offers/UISpecialOfferButton.h"

#include "core/language/Language.h"
#include "core/language/LanguageReciever.h"
#include "core/time/Clocks.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/object/Fields.h"
#include "engine/ui/Text.h"
#include "services/bank/SpecialOffers.h"
#include "ui/windows/GUIManager.h"
#include "windows/offers/UISuperOfferInterface.h"

FIELDS(UISpecialOfferButton, Timer, LastSecondsLength, LastSecondsEffect, LastSecondsEmit, ColorNormal,
       ColorLastSeconds)

void UISpecialOfferButton::OnWake() {
    SpecialOffers::OnOfferBegin.Add<&UISpecialOfferButton::OnOfferBegin>(this);
    SpecialOffers::OnOfferRefresh.Add<&UISpecialOfferButton::OnOfferRefresh>(this);
    SpecialOffers::OnOfferEnd.Add<&UISpecialOfferButton::OnOfferEnds>(this);
    LanguageReciever::OnLanguageChanged.Add<&UISpecialOfferButton::ShowAnew>(this);
    // Catches up with an offer that began before this woke. It goes through OnOfferBegin, and so
    // opens the window as well.
    if (SpecialOffers::IsActive()) OnOfferBegin(*SpecialOffers::Offer(), SpecialOffers::Timeout());
    else OnOfferEnds(SpecialOffers::Timeout());
}

void UISpecialOfferButton::OnEnable() { Clocks::OnTick.AddOnce<&UISpecialOfferButton::ClockTick>(this); }
void UISpecialOfferButton::OnDisable() { Clocks::OnTick.Remove<&UISpecialOfferButton::ClockTick>(this); }

void UISpecialOfferButton::OnOfferBegin(OfferType& offer, int64_t timeout) {
    OnOfferRefresh(offer, timeout);
    GUIManager::OpenWindow<UISuperOfferInterface>();
}

void UISpecialOfferButton::OnOfferRefresh(OfferType&, int64_t) {
    GetObject().SetActive(true);
    ShowAnew();
}

void UISpecialOfferButton::ShowAnew() {
    // No real minute is -1, so the tick that follows writes the text even if the minute is the
    // same, as after a change of language.
    lastMinute = -1;
    ClockTick();
}

void UISpecialOfferButton::OnOfferEnds(int64_t) { GetObject().SetActive(false); }

void UISpecialOfferButton::ClockTick() {
    if (!SpecialOffers::IsActive()) return;
    const int64_t left = SpecialOffers::Timeout() - Clocks::Time();
    if (left < LastSecondsLength) {
        // Forgotten, so that the minute is written again should the time left grow past the limit.
        lastMinute = -1;
        if (LastSecondsEffect) LastSecondsEffect->Emit(LastSecondsEmit);
        Timer->SetColor(ColorLastSeconds);
        Timer->SetText(Language::SecToTime(double(left)));
        return;
    }
    Timer->SetColor(ColorNormal);
    // Rounded down to whole minutes: 754 seconds left give minute 12 and the text for 720, which
    // stays until 719 are left.
    const int64_t minute = left / 60;
    if (std::exchange(lastMinute, minute) != minute) Timer->SetText(Language::SecToTime(double(minute * 60)));
}
