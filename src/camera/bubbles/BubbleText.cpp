/*
 * Writes a bubble's text, and turns a fraction into a percentage by multiplying by 100 and
 * rounding.
 */
#include "camera/bubbles/BubbleText.h"

#include "engine/object/Fields.h"
#include "engine/ui/Text.h"

FIELDS(BubbleText, textMesh)

void BubbleText::Set(std::string_view text) {
    if (textMesh) textMesh->SetText(text);
}

std::string BubbleText::BonusText(float bonus) { return Format("+{0}%", RoundTo(bonus * 100)); }
