#include "windows/recipes/RecipeTile.h"

#include "core/language/Language.h"
#include "core/text/ShortNumbers.h"
#include "economy/production/ItemCraftData.h"
#include "engine/object/Fields.h"
#include "engine/ui/Text.h"
#include "ui_widgets/tiles/DragItemPrefab.h"
#include "windows/recipes/RecipeSheet.h"

FIELDS(RecipeTile, timeText, countPlate)

DragItemPrefab& RecipeTile::Tile() const { return *GetComponent<DragItemPrefab>(); }

void RecipeTile::Refresh() {
    const DragItemPrefab& tile = Tile();
    // A locked tile has its level there.
    const bool timed = tile.Recipe() && tile.Mode() != DragItemPrefab::ItemMode::Inactive;
    timeText->SetText(timed ? Language::SecToTime(tile.Recipe()->Time) : "");
    if (timed && tile.EntryID() == Item::CoinID())
        tile.Text->SetText("+" + ToStringShortened(tile.Recipe()->Item.Count()));
    for (SceneObject* part : {countPlate, tile.TextPanel}) part->SetActive(!tile.Text->GetText().empty());
}

void RecipeTile::OnPointerDown(PointerEvent&) {
    if (auto* sheet = GetObject().GetComponentAbove<RecipeSheet>()) sheet->Describe(Tile());
}
