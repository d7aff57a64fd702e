#include "ui_widgets/texts/AutoSizingText.h"

#include "engine/object/Fields.h"

FIELDS(AutoSizingText)

static constexpr float UsableShare = 0.9f;

void AutoSizingText::SetText(std::string_view value) {
    SetWrap(false);
    SetBestFit(false);
    Text::SetText(value);
    // Before its first layout it has no width, and would vanish.
    const float room = UsableShare * GetFrame().Size().x, needed = PreferredWidth();
    const float scale = room > 0 && needed > room ? room / needed : 1;
    GetObject().SetLocalScale({scale, scale, 1});
}
