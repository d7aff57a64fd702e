#include "camera/bubbles/BubbleText.h"

#include "engine/object/Fields.h"
#include "engine/ui/Text.h"

FIELDS(BubbleText, textMesh)

void BubbleText::Set(std::string_view text) {
    if (textMesh) textMesh->SetText(text);
}

void BubbleText::Set(float bonus) { Set(Format("+{0}%", RoundTo(bonus * 100))); }
