/*
 * Writes the captions of a recipe tile over what the tile's Init has left there. Refresh puts in
 * the time, then for a sale the coins and the goods, and last shows or hides the plates. A press
 * is passed to the RecipeSheet above, if there is one.
 */
#include "windows/recipes/RecipeTile.h"

#include "core/language/Language.h"
#include "core/text/ShortNumbers.h"
#include "economy/production/ItemCraftData.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/ui/Frame.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "ui_widgets/tiles/DragItemPrefab.h"
#include "windows/recipes/RecipeSheet.h"
#include "windows/recipes/UIFeedBase.h"

FIELDS(RecipeTile, timeText, countPlate, coin, ring, otherGoods)

DragItemPrefab& RecipeTile::Tile() const { return *GetComponent<DragItemPrefab>(); }

void RecipeTile::Refresh() {
    const DragItemPrefab& tile = Tile();
    // A locked tile has its level there.
    const bool timed = tile.Recipe() && tile.Mode() != DragItemPrefab::ItemMode::Inactive;
    timeText->SetText(timed ? Language::SecToTime(UIFeedBase::SecondsShown(*tile.Recipe(), &GetObject())) : "");
    if (timed && IsSale()) tile.Text->SetText("+" + ToStringShortened(tile.Recipe()->Item.Count()));
    coin->SetActive(timed && IsSale());
    ShowGoods();
    // Comes last, because the sale's text set above also decides whether there is something to put
    // a plate behind.
    for (SceneObject* part : {countPlate, tile.TextPanel}) part->SetActive(!tile.Text->GetText().empty());
}

// Coins that are made from nothing are no sale: there must be components to give away.
bool RecipeTile::IsSale() const {
    const DragItemPrefab& tile = Tile();
    return tile.Recipe() && tile.EntryID() == Item::CoinID() && !tile.Recipe()->Components.empty();
}

void RecipeTile::ShowGoods() {
    const size_t goods = IsSale() ? Tile().Recipe()->Components.size() : 0;
    if (goods > 0) Tile().SetImage(Tile().Recipe()->Components.front().Icon());
    // Starts at 1, as the tile's own picture has the first good. With three goods, the first two
    // pictures show components 1 and 2 and the rest are hidden; without a sale all are.
    for (size_t i = 1; Image * picture : otherGoods) {
        picture->GetObject().SetActive(i < goods);
        if (i < goods) picture->SetSprite(Tile().Recipe()->Components[i].Icon());
        ++i;
    }
}

// With the part that is dragged, on whose corner the count is.
void RecipeTile::SetWidth(float width) {
    for (SceneObject* part : {&GetObject(), Tile().ClickTarget.Get()}) Frame::Of(*part).SetSize(AxisX, width);
}

void RecipeTile::OnPointerDown(PointerEvent&) {
    if (auto* sheet = GetObject().GetComponentAbove<RecipeSheet>()) sheet->Describe(Tile());
}
