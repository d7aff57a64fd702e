/*
 * Turns a dragged tool into a strike on the mine. While the drag runs, UIMineTile::CurrentTile
 * names the tile under the finger, and the highlight is rebuilt only when that differs from
 * previousTile. A drop passes through UseTool, which checks the tile and lets Payment settle a
 * lacking tool, and then Strike uses the tool and takes it from the player's items.
 */
#include "game_economy/mine/UIMineTool.h"

#include "core/Messages.h"
#include "core/text/ShortNumbers.h"
#include "economy/pricing/Payment.h"
#include "engine/object/Fields.h"
#include "game_economy/mine/UIMine.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"

FIELDS(UIMineTool, Owner)

void UIMineTool::Init(Tool& tool) {
    targetTool = &tool.Logic();
    ShowPlain(tool.Item.Get(), ToStringShortened(OwnedCount(tool.ItemId())));
}

void UIMineTool::OnEnable() {
    Base::OnEnable();
    PlayerItems::OnGlobalItemsUpdate.AddOnce<&UIMineTool::OnItemsChanged>(this);
}

void UIMineTool::OnDisable() {
    Base::OnDisable();
    PlayerItems::OnGlobalItemsUpdate.Remove<&UIMineTool::OnItemsChanged>(this);
}

// Runs Init again to read the new count. Before the first Init there is no tool to compare with,
// hence the test.
void UIMineTool::OnItemsChanged(int id, double, SceneObject*) {
    if (targetTool && id == targetTool->Settings->ItemId()) Init(*targetTool->Settings);
}

// The drag

void UIMineTool::BeginDrag(PointerEvent& event) {
    if (Active()) {
        // A fast finger is on a tile already, which won't be entered again.
        UIMineTile::CurrentTile = event.hit ? event.hit->GetComponentAbove<UIMineTile>() : nullptr;
        previousTile = nullptr;
    }
    Base::BeginDrag(event);
}

void UIMineTool::Drag(PointerEvent& event) {
    Base::Drag(event);
    // Movement within one tile ends here, so targets are worked out once per tile entered. Leaving
    // the tiles counts as a change too: the null view then clears the glow.
    if (!Active() || !Owner->IsInteractable() || UIMineTile::CurrentTile == previousTile) return;
    previousTile = UIMineTile::CurrentTile;
    ShowTargets(previousTile);
}

void UIMineTool::ShowTargets(const UIMineTile* view) {
    const EntityMine::SharedTile tile = view ? view->Target() : nullptr;
    if (!tile || !tile->IsVisible || !tile->Owner) return Owner->HideHighlight();
    if (targetTool->CanBePlaced(tile.get()))
        Owner->SetHighlight(targetTool->GetTargets(*tile->Owner, tile->X, tile->YLocal()),
                            UIMineTile::HighlightType::Available);
    else Owner->SetHighlight({tile}, UIMineTile::HighlightType::Unavailble);
}

void UIMineTool::EndDrag(PointerEvent* event) {
    Base::EndDrag(event);
    if (!Active()) return;
    Owner->HideHighlight();
    previousTile = nullptr;
    // Emptied as it is read, so that this drop's tile doesn't linger in the shared field. A null
    // event ends the drag without a strike.
    const Ref<UIMineTile> view = std::exchange(UIMineTile::CurrentTile, nullptr);
    if (event && view && Owner->IsInteractable()) UseTool(*view);
}

// The use

void UIMineTool::UseTool(const UIMineTile& view) {
    // Not the view: the dialog may close the window, and then the views are bound anew.
    const EntityMine::SharedTile tile = view.Target();
    if (!tile || !tile->IsVisible) return;
    if (!targetTool->CanBePlaced(tile.get()) || !targetTool->IsUseable(*tile)) return Messages::ShowKey(WhyNot(*tile));
    // The callback holds the tile itself, which keeps it alive until the payment is settled.
    Payment::PurchaseShortage(Item(targetTool->Settings->ItemId(), 1), {this, [this, tile] { Strike(tile); }}, {},
                              &view.GetObject());
}

// The order decides: a solid, indestructible tile is bedrock, any transparent one lacks a block,
// and what remains is solid but breakable, where a hole is needed.
std::string_view UIMineTool::WhyNot(const EntityMine::Tile& tile) const {
    if (!tile.Transparent() && !tile.IsDestructable()) return "mine_bedrock";
    return tile.Transparent() ? "mine_needs_block" : "mine_needs_hole";
}

void UIMineTool::Strike(const EntityMine::SharedTile& tile) {
    if (!tile->Owner) return;
    if (!Owner->IsOpened()) Owner->Open(tile->Owner);
    // Looked up only after the window is open for this mine, since the views may have been bound
    // to other tiles.
    UIMineTile* view = Owner->GetTile(*tile);
    // The tool is taken only after a use that succeeded; a failed one costs nothing here.
    if (!targetTool->Use(*tile)) return;
    PlayerItems::Current()->RemoveItem(targetTool->Settings->ItemId(), 1, view ? &view->GetObject() : nullptr);
}
