#include "windows/recipes/RecipeSheet.h"

#include "camera/GameCamera.h"
#include "core/language/Language.h"
#include "economy/producers/EntityProducer.h"
#include "engine/object/Fields.h"
#include "engine/system/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Frame.h"
#include "engine/ui/Text.h"
#include "state/entities/EntityBase.h"
#include "state/entities/EntityData.h"
#include "state/items/ItemData.h"
#include "ui_widgets/tiles/DragItemPrefab.h"
#include "windows/recipes/RecipePages.h"
#include "windows/recipes/RecipeRow.h"
#include "windows/recipes/RecipeTile.h"
#include "windows/recipes/UIFeedBase.h"

FIELDS(RecipeSheet, title, prompt, components, dragPrompt, basketPrompt, waitPrompt, movesCamera, tilePitch, leastWidth,
       pages)

static constexpr int TilesOfFullWidth = 5;

void RecipeSheet::OnWake() {
    window = GetComponent<UIFeedBase>();
    fullWidth = Frame::Of(GetObject()).Size().x;
    UIFeedBase::OnUpdateInterface.Add<&RecipeSheet::OnUpdateInterface>(this);
    window->OnThisOpened.Add<&RecipeSheet::MakeRoom>(this);
    // The window may have moved on to another target.
    DragItemPrefab::OnAfterDragEnd.Add<&RecipeSheet::Refresh>(this);
}

void RecipeSheet::OnUpdateInterface(UIFeedBase& updated) {
    if (&updated == window) Refresh();
}

void RecipeSheet::Refresh() {
    if (!window->IsOpened() || !window->Target()) return;
    if (title) title->SetText(Language::Get(window->Target()->GetEntityData().Name()));

    // One that can be dragged comes before the one that was pressed last.
    auto rank = [&](const DragItemPrefab& tile) { return std::pair(tile.Active(), tile.EntryID() == describedId); };
    const DragItemPrefab* described = nullptr;
    for (const DragItemPrefab* tile : window->RecipeItems().Tiles()) {
        if (auto* captions = tile->GetComponent<RecipeTile>()) captions->Refresh();
        if (!described || rank(*tile) > rank(*described)) described = tile;
    }
    components->Clear();
    prompt->SetText("");
    if (described) Describe(*described);
    FitWidth();
}

// Several pages all have the full width, so that their button stays under the finger.
void RecipeSheet::FitWidth() {
    const int lacking = pages->HasSeveral() ? 0 : std::max(TilesOfFullWidth - window->RecipeItems().Count(), 0);
    Frame::Of(GetObject()).SetSize(AxisX, std::max(fullWidth - tilePitch * float(lacking), leastWidth));
}

void RecipeSheet::Describe(const DragItemPrefab& tile) {
    describedId = tile.EntryID();
    components->Clear();
    if (tile.Recipe()) ListComponents(*tile.Recipe());
    const bool standsAlone = components->Count() == 0;
    components->GetObject().SetActive(!standsAlone);
    prompt->SetAlign({standsAlone ? 0.5f : 1, 0.5f});

    if (tile.Active()) prompt->SetText((describedId == UIFeedBase::BasketId ? basketPrompt : dragPrompt).Text());
    else if (tile.Recipe() && tile.Mode() == DragItemPrefab::ItemMode::Inactive)
        prompt->SetText(Language::Get("Level_needed", tile.Recipe()->Level));
    else prompt->SetText(waitPrompt.IsAssigned() ? waitPrompt.Text() : "");
}

void RecipeSheet::ListComponents(const ItemCraftData& recipe) {
    // As a seed is that the player has run out of.
    const auto* producer = dynamic_cast<const EntityProducer*>(window->Target());
    const bool free =
        producer && producer->CanStart(&recipe) && !PlayerItems::Current()->CanRemoveItems(recipe.Components);
    for (const Item& component : recipe.Components) {
        auto* label = components->GetItem<ItemPrefab>(nullptr, true);
        if (free) label->Init(component.Data(), GUIItem::GoodColor(), Language::Get("free"), true, true);
        else label->Init(component, true, true, true);
    }
}

// Puts the target in the middle of what the sheet leaves free.
void RecipeSheet::MakeRoom() {
    const EntityBase* target = window->Target();
    if (!movesCamera || !target || !GameCamera::Instance()) return;
    const float covered = Frame::Of(GetObject()).Size().y * GetObject().LocalScale().y * Canvas::ScaleFactor();
    const Vector2 middle = Vector2(Screen::Size()) / 2.f;
    const Vector3 shift = GameCamera::PointScreen2World(middle + Vector2(0, covered / 2)) - GameCamera::PointCamera();
    GameCamera::Instance()->Show(target->Position() + GameCamera::PointHeightOffset(target) - shift);
}
