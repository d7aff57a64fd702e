/*
 * Shows the badge when the roulette window has a won prize to show, and hides it when a new spin
 * starts.
 */
#include "side_features/roulette/RouletteVIPIndikator.h"

#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "side_features/roulette/UIRoulette.h"
#include "ui_widgets/texts/CounterText.h"

FIELDS(RouletteVIPIndikator, counterText, badge)

void RouletteVIPIndikator::OnWake() {
    if (!counterText) counterText = GetObject().GetComponentBelow<CounterText>(true);
    UIRoulette::OnRolled.AddOnce<&RouletteVIPIndikator::Run>(this);
    UIRoulette::OnRoll.AddOnce<&RouletteVIPIndikator::Hide>(this);
}

void RouletteVIPIndikator::Run(const Item& prize) {
    badge->GetObject().SetActive(true);
    badge->Play("appear");
    // The counter runs from the plain amount to the one with the bonus: a prize of 50 counts from
    // 50 to 100.
    counterText->RunCounter(RoundTo(prize.Count()), RoundTo(prize.Count() * UIRoulette::VIPBonus));
}

void RouletteVIPIndikator::Hide() { badge->GetObject().SetActive(false); }
