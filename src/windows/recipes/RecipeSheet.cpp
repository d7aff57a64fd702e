#include "windows/recipes/RecipeSheet.h"

#include "camera/GameCamera.h"
#include "core/language/Language.h"
#include "engine/draw/Camera.h"
#include "engine/object/Fields.h"
#include "engine/system/Screen.h"
#include "engine/ui/Frame.h"
#include "engine/ui/Group.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Text.h"
#include "entities/producers/EntityAnimal.h"
#include "entities/producers/EntityProducer.h"
#include "entities/producers/EntityYard.h"
#include "state/entities/EntityBase.h"
#include "state/entities/EntityData.h"
#include "state/items/ItemData.h"
#include "ui/windows/GUIManager.h"
#include "ui/windows/WindowBody.h"
#include "ui_widgets/messages/SoaringText.h"
#include "ui_widgets/tiles/DragItemPrefab.h"
#include "windows/recipes/RecipePages.h"
#include "windows/recipes/RecipeRow.h"
#include "windows/recipes/RecipeTile.h"
#include "world/objects/ComponentMapObjectData.h"
#include "world/objects/MapObject.h"

FIELDS(RecipeSheet, title, prompt, components, strip, tiles, tilesLook, waitPrompt, tilePitch, leastWidth, stripWidth,
       stripSaves, pages)

static constexpr int MostTilesBesideStrip = 2;
static constexpr float TileGap = 14, RefusedTilesAlpha = 0.55f;

void RecipeSheet::OnWake() {
    window = GetComponent<UIFeedBase>();
    fullHeight = Frame::Of(GetObject()).Size().y;
    promptHeight = prompt->GetFrame().Size().y;
    stripOffsets = {strip->OffsetMin(), strip->OffsetMax()};
    tilesOffsets = {tiles->OffsetMin(), tiles->OffsetMax()};
    UIFeedBase::OnUpdateInterface.Add<&RecipeSheet::OnUpdateInterface>(this);
    window->OnThisOpened.Add<&RecipeSheet::OnOpened>(this);
    GUIManager::OnDimentionChangeGlobal.Add<&RecipeSheet::OnSizeChanged>(this);
    // The window may have moved on to another target.
    DragItemPrefab::OnAfterDragEnd.Add<&RecipeSheet::Refresh>(this);
    PlayerItems::ItemsUpdatedEventGlobal.Add<&RecipeSheet::OnItemsUpdated>(this);
}

void RecipeSheet::OnUpdateInterface(UIFeedBase& updated) {
    if (&updated == window) Refresh();
}

void RecipeSheet::Refresh() {
    if (!window->IsOpened() || !window->Target()) return;
    isStockShown = true;
    if (title) title->SetText(Language::Get(window->Target()->GetEntityData().Name()));
    shownIntake = window->GetIntake();
    tilesLook->SetAlpha(shownIntake == UIFeedBase::Intake::Open ? 1 : RefusedTilesAlpha);
    Fit();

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
}

void RecipeSheet::OnOpened() {
    MakeRoom();
    // What lies ready comes before the feed that he dragged last, and may have run out of.
    for (const DragItemPrefab* tile : window->RecipeItems().Tiles())
        if (tile->EntryID() == UIFeedBase::BasketId && tile->Active()) Describe(*tile);
}

// Jobs and goods come and go, and places are bought, without a refresh of the window.
void RecipeSheet::OnFrame() {
    if (window->GetIntake() != shownIntake || (!isStockShown && !window->IsDragging())) Refresh();
}

// Several pages all have the full width, so that their button stays under the finger.
void RecipeSheet::Fit() {
    const int shown = window->RecipeItems().Count(), fullPage = RecipePages::ItemOnPagesCount();
    const int count = pages->HasSeveral() ? std::max(shown, fullPage) : shown;
    isStripBeside = count <= MostTilesBesideStrip;

    // A full page leaves no hole in a sheet that can't get narrower: there its tiles are wider.
    const float edges = tilesOffsets[0].x - tilesOffsets[1].x - TileGap;
    const float widePitch = isStripBeside ? 0 : (leastWidth - edges) / float(std::max(fullPage, count));
    const float pitch = std::max(tilePitch, widePitch), rowWidth = pitch * float(count);
    for (const DragItemPrefab* tile : window->RecipeItems().Tiles())
        if (auto* captions = tile->GetComponent<RecipeTile>()) captions->SetWidth(pitch - TileGap);

    Vector2 size(edges + rowWidth, fullHeight);
    if (isStripBeside) size += Vector2(stripWidth, -stripSaves);
    size.x = std::max(size.x, leastWidth);
    Frame::Of(GetObject()).SetSize(size);

    const auto [low, high] = tilesOffsets;
    if (isStripBeside) {
        tiles->SetOffsets(low, {low.x + rowWidth - TileGap - size.x, high.y});
        strip->SetOffsets({low.x + rowWidth, low.y}, high);
    } else {
        tiles->SetOffsets(low, high);
        strip->SetOffsets(stripOffsets[0], stripOffsets[1]);
    }
    strip->GetComponent<Row>()->SetEnabled(!isStripBeside);
    strip->GetComponent<Column>()->SetEnabled(isStripBeside);
}

void RecipeSheet::Describe(const DragItemPrefab& tile) {
    describedId = tile.EntryID();
    // What is missing doesn't matter while there is nobody to serve.
    const bool waits = !tile.Active() && tile.Mode() != DragItemPrefab::ItemMode::Inactive;
    const auto all = window->RecipeItems().Tiles();
    for (const DragItemPrefab* other : all)
        if (auto* captions = other->GetComponent<RecipeTile>())
            captions->Mark(other == &tile && all.size() > 1 && !waits);

    components->Clear();
    if (tile.Recipe() && !waits) ListComponents(tile);
    const bool standsAlone = components->Count() == 0;
    components->GetObject().SetActive(!standsAlone);
    prompt->SetAlign({standsAlone || isStripBeside ? 0.5f : 1, 0.5f});
    constexpr float edges = 12;
    prompt->GetFrame().SetSize(AxisY, standsAlone && isStripBeside ? strip->Size().y - edges : promptHeight);
    prompt->SetColor(shownIntake == UIFeedBase::Intake::Full ? GUIItem::BadColor() : GUIItem::StandartColor());
    prompt->SetText(PromptFor(tile));
}

static std::string LevelNeededFor(const ItemCraftData& recipe) {
    const std::string needed = Language::Get("Level_needed", recipe.Level);
    const ItemData* product = recipe.Item.Data();
    return product && recipe.Item.Id() != Item::CoinID() ? SoaringText::Named(product->Name(), needed) : needed;
}

std::string RecipeSheet::PromptFor(const DragItemPrefab& tile) const {
    if (tile.Active()) return window->PromptFor(tile);
    if (tile.Recipe() && tile.Mode() == DragItemPrefab::ItemMode::Inactive) return LevelNeededFor(*tile.Recipe());
    // Not all animals are eating while the other tile has some to serve.
    if (dynamic_cast<const EntityAnimal*>(window->Target()))
        for (const DragItemPrefab* other : window->RecipeItems().Tiles())
            if (other->Active()) return window->PromptFor(*other);
    return waitPrompt.IsAssigned() ? waitPrompt.Text() : "";
}

void RecipeSheet::ListComponents(const DragItemPrefab& tile) {
    const ItemCraftData& recipe = *tile.Recipe();
    const bool isHeld = PlayerItems::Current()->CanRemoveItems(recipe.Components);
    // As a seed is that the player has run out of.
    const auto* producer = dynamic_cast<const EntityProducer*>(window->Target());
    const bool free = producer && producer->CanStart(&recipe) && !isHeld;
    for (const Item& component : recipe.Components) {
        // A second sack of the same feed, which can't be dragged, would be taken for the one that can. And a locked
        // seed would be called free.
        if ((isHeld || !tile.Active()) && component.Id() == tile.RecipeItemShown().Id()) continue;
        auto* label = components->GetItem<ItemPrefab>();
        if (free) label->Init(component.Data(), GUIItem::GoodColor(), Language::Get("free"), true, true);
        else label->ShowNeed(component);
    }
}

// A tap brings most things into the middle, and leaves the others where they are. The sheet may cover either place.
void RecipeSheet::MakeRoom() {
    GameCamera* camera = GameCamera::Instance();
    const EntityBase* target = window->Target();
    if (!camera || !target) return;
    // Animals walk about: the whole yard comes into view.
    if (const auto* animal = dynamic_cast<const EntityAnimal*>(target); animal && animal->Yard())
        return camera->Show(animal->Yard());

    const auto* onMap = target->GetData<ComponentMapObjectData>();
    const MapObject* view = onMap ? onMap->GetMapObject() : nullptr;
    if (!view) return;
    const float covered = GetComponent<WindowBody>()->CoveredFromBelow(), middle = float(Screen::Size().y) / 2;
    auto heightOf = [](Vector3 point) { return GameCamera::GetCamera()->WorldToScreen(point).y; };
    const float inMiddle = onMap->FocusOnTap ? heightOf(view->BoundingBox().center) : middle;
    const float foot = (heightOf(view->BoundingBox().Min()) - inMiddle) * camera->MagnificationAt(camera->ZoomTarget());
    if (middle + foot < covered)
        camera->ShowBeside(target->Position() + GameCamera::PointHeightOffset(target), {0, covered});
}

// The camera finds its zoom for the other format in the next frame.
Routine RecipeSheet::MakeRoomOnTurnedScreen() {
    co_await NextFrame();
    if (window->IsOpened() && !window->IsDragging()) MakeRoom();
}
