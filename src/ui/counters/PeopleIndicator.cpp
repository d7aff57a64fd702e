#include "ui/counters/PeopleIndicator.h"

#include "core/text/ShortNumbers.h"
#include "engine/object/Fields.h"
#include "engine/ui/Text.h"
#include "ui/fonts/FontColorSettings.h"

FIELDS(PeopleIndicator)

// The base keeps the value, from which the steps of a gain count.
void PeopleIndicator::SetValue(double shown) {
    Base::SetValue(shown);
    if (label) label->SetText(ToStringShortened(shown));
}

void PeopleIndicator::Pulse() {
    if (label) label->SetColor(FontColorSettings::GoodColor());
    Base::Pulse();
}

void PeopleIndicator::StartTween(Color color) {
    if (label) label->SetColor(color);
    FinalPulse();
}
