#pragma once

#include "engine/object/Callback.h"
#include "windows/shop/ShopWindow.h"

// The player's way to a kind's row in the shop, for a step that leads him along it.
class ShopGuide : public Object {
public:
    enum class Stop : uint8_t { Outside, OtherTab, OtherSubcategory, AtList };

    explicit ShopGuide(EntityData* kind);
    // Without a shop, or a tab for the kind, nothing else may be asked.
    bool IsListed() const { return path && ShopWindow::Instance(); }
    // Tells whenever he may have come to another stop, or the awaited row has come or gone.
    void Follow(Callback<> onChange);

    Stop Where() const;
    // What he has to touch: the shop's button, the tab, or the arrow towards the subcategory; at the list its row.
    SceneObject* Next() const;
    // Else he has to scroll the list.
    bool IsRowShown() const { return isRowShown; }
    SceneObject& List() const;

    void SetRowAwaited(bool value) { isRowAwaited = value; }

private:
    static ShopWindow& Shop() { return *ShopWindow::Instance(); }
    SceneObject* Row() const;
    bool IsOurs(const RowData& row) const;
    void OnClosed() { onChange(); }
    void OnListLoaded();
    void OnRowShown(IPooledScrollPanelItem& row) { NoteRow(row, true); }
    void OnRowHidden(IPooledScrollPanelItem& row) { NoteRow(row, false); }
    void NoteRow(IPooledScrollPanelItem& row, bool isShown);

    Ref<EntityData> kind;
    std::optional<ShopWindow::ShopItemPath> path;
    Callback<> onChange;
    bool isRowShown = true, isRowAwaited = false;
};
