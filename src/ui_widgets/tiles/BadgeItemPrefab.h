#pragma once

#include "ui_widgets/tiles/ItemPrefab.h"

// A tile with a badge, which is set after the tile's Init.
class BadgeItemPrefab : public ItemPrefab {
    OBJECT(BadgeItemPrefab, ItemPrefab)
public:
    using ItemPrefab::Init;
    void Init(const DatabaseEntry* entry, Color color, std::string_view text, bool isActive,
              bool useFontColorSettings) override;
    // Without a text it keeps the one that it has.
    void SetBadge(bool visible, std::optional<std::string_view> text = {});

    void OnLoaded() override;

private:
    Ref<SceneObject> badge;
    Ref<Engine::Text> badgeText;  // the first in the badge, unless one is named
};
