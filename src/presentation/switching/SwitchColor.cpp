/*
 * Paints a target, and makes default entries from the colour each target has at that moment, or
 * white where none can be read.
 */
#include "presentation/switching/SwitchColor.h"

#include "engine/object/Fields.h"
#include "presentation/Painted.h"

FIELDS(SwitchColor, Graphic, Color)

void SwitchColor::Apply(const Component&, bool) { Painted::Of(Graphic).SetColor(Color); }

SwitchData::List SwitchColor::GetDefaults(std::span<const SwitchData* const> allData) const {
    return GenerateDefaults(allData, &SwitchColor::Graphic, [](SwitchColor& entry) {
        entry.Color = Painted::Of(entry.Graphic).GetColor().value_or(Engine::Color::White);
    });
}
