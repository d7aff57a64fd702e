#pragma once

#include "ui_widgets/tiles/ItemPrefab.h"

class TweenScale;

// A tile whose icon can pulse, and whose hint is that of an item id, currencies too.
class ClickableItemPrefab : public ItemPrefab {
    OBJECT(ClickableItemPrefab, ItemPrefab)
public:
    using ItemPrefab::Init;
    void Init(const DatabaseEntry* entry, Color color, std::string_view text, bool isActive,
              bool useFontColorSettings) override;
    // "count/need", unshortened. It turns the hint on.
    void Init(int id, int count, int need);
    // The text goes through the mask.
    void Init(const ItemData* kind, Color color, std::string_view text);

    int ItemId() const { return myId; }
    // One pulse, up and back, from the icon's own size.
    void MaximazeIcon();
    void MinIcon();

    void ShowHint() override;
    void OnWake() override;

private:
    void Show(const ItemData* kind, Color color, std::string_view text);
    void TurnPulseBack();

    Ref<TweenScale> iconScaleTweener;

    int myId = Item::NoKind;
};
