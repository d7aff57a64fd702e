/*
 * A tile whose badge is hidden again by the full Init, so that a reused tile doesn't keep the
 * badge of its former entry.
 */
#include "ui_widgets/tiles/BadgeItemPrefab.h"

#include "engine/object/Fields.h"
#include "engine/ui/Text.h"

FIELDS(BadgeItemPrefab, badge, badgeText)

void BadgeItemPrefab::Init(const DatabaseEntry* entry, Color color, std::string_view text, bool isActive,
                           bool useFontColorSettings) {
    ItemPrefab::Init(entry, color, text, isActive, useFontColorSettings);
    SetBadge(false);
}

void BadgeItemPrefab::SetBadge(bool visible, std::optional<std::string_view> text) {
    if (!badge) return;
    badge->SetActive(visible);
    // Written even when the badge is being hidden, so a later call without a text shows this one.
    if (text && badgeText) badgeText->SetText(*text);
}

void BadgeItemPrefab::OnLoaded() {
    ItemPrefab::OnLoaded();
    if (!badgeText && badge) badgeText = badge->GetComponentBelow<Engine::Text>(true);
}
