/*
 * Works out what the player must touch next to reach a kind's row in the shop. The path to the row
 * is looked up once, in the constructor; Where compares it with the shop's present state, and Next
 * turns the answer into an object to point at. After Follow, a closed shop, a changed list and the
 * awaited row's coming or going all call the one listener, which can then ask again.
 */
#include "game_steps/guided/ShopGuide.h"

#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "state/entities/EntityData.h"
#include "ui/scrolling/PooledScrollPanel.h"
#include "windows/main_display/ShopButton.h"
#include "windows/shop/ShopItemInfo.h"

ShopGuide::ShopGuide(EntityData* kind)
    : kind(kind), path(ShopWindow::Instance() ? Shop().GetItemPath(kind) : std::nullopt) {}

void ShopGuide::Follow(Callback<> listener) {
    onChange = std::move(listener);
    Shop().OnThisClosed.Add<&ShopGuide::OnClosed>(this);
    ShopWindow::OnCategoryChanged.Add<&ShopGuide::OnListLoaded>(this);
    ShopWindow::OnSubcategoryChanged.Add<&ShopGuide::OnListLoaded>(this);
    Shop().Rows().OnItemShow.Add<&ShopGuide::OnRowShown>(this);
    Shop().Rows().OnItemHide.Add<&ShopGuide::OnRowHidden>(this);
}

// The way

ShopGuide::Stop ShopGuide::Where() const {
    // A shop that is still loading counts as outside, so Next answers with the shop's button until
    // the list is there.
    if (!Shop().IsOpened() || Shop().IsLoading()) return Stop::Outside;
    if (!Shop().IsCategorySelected(*path)) return Stop::OtherTab;
    return Shop().IsSubcatSelected(*path) ? Stop::AtList : Stop::OtherSubcategory;
}

SceneObject* ShopGuide::Next() const {
    auto objectOf = [](const Component* part) { return part ? &part->GetObject() : nullptr; };
    switch (Where()) {
    case Stop::Outside: return objectOf(ShopButton::Instance());
    case Stop::OtherTab: return objectOf(Shop().GetCategoryObject(*path));
    case Stop::OtherSubcategory: return objectOf(Shop().GetSubcategoryObject(*path));
    case Stop::AtList: return Row();
    }
    return nullptr;
}

SceneObject& ShopGuide::List() const { return Shop().Rows().Scroller->Content()->GetObject(); }

// The row

bool ShopGuide::IsOurs(const RowData& row) const { return ShopItem::Info::Of(row)->Data == kind; }

// Scrolling there would cut short the player's own.
SceneObject* ShopGuide::Row() const {
    auto* row =
        dynamic_cast<ShopItem*>(Shop().Rows().Find([this](const RowData& data) { return IsOurs(data); }, false));
    // The second choice, when the panel's own search yields no ShopItem; if this gives nothing
    // either, the result is null.
    if (!row) row = Shop().GetItemObject(*path);
    return row ? &row->GetObject() : nullptr;
}

void ShopGuide::OnListLoaded() {
    // Set afresh for a new list, whether or not the row is awaited; NoteRow then reports only
    // changes against it.
    isRowShown = Shop().Rows().Find([this](const RowData& row) { return IsOurs(row); }, false) != nullptr;
    onChange();
}

void ShopGuide::NoteRow(IPooledScrollPanelItem& row, bool isShown) {
    if (!isRowAwaited || isRowShown == isShown || !IsOurs(row.Data())) return;
    isRowShown = isShown;
    onChange();
}
