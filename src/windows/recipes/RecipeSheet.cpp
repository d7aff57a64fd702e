#include "windows/recipes/RecipeSheet.h"

#include "camera/GameCamera.h"
#include "core/language/Language.h"
#include "engine/object/Fields.h"
#include "engine/system/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Frame.h"
#include "engine/ui/Text.h"
#include "state/entities/EntityBase.h"
#include "state/entities/EntityData.h"
#include "ui/lists/GUIList.h"
#include "ui_widgets/tiles/DragItemPrefab.h"
#include "windows/recipes/RecipeTile.h"
#include "windows/recipes/UIFeedBase.h"

FIELDS(RecipeSheet, title, prompt, components, dragPrompt, basketPrompt, waitPrompt, movesCamera)

void RecipeSheet::OnWake() {
    window = GetComponent<UIFeedBase>();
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
    for (GUIItem& entry : window->RecipeItems()) {
        auto& tile = dynamic_cast<DragItemPrefab&>(entry);
        if (auto* captions = tile.GetComponent<RecipeTile>()) captions->Refresh();
        if (!described || rank(tile) > rank(*described)) described = &tile;
    }
    components->Clear();
    prompt->SetText("");
    if (described) Describe(*described);
}

void RecipeSheet::Describe(const DragItemPrefab& tile) {
    describedId = tile.EntryID();
    components->Clear();
    if (const ItemCraftData* recipe = tile.Recipe())
        for (const Item& component : recipe->Components)
            components->GetItem<ItemPrefab>(nullptr, true)->Init(component, true, true, true);

    if (tile.Active()) prompt->SetText((describedId == UIFeedBase::BasketId ? basketPrompt : dragPrompt).Text());
    else if (tile.Recipe() && tile.Mode() == DragItemPrefab::ItemMode::Inactive)
        prompt->SetText(Language::Get("Level_needed", tile.Recipe()->Level));
    else prompt->SetText(waitPrompt.IsAssigned() ? waitPrompt.Text() : "");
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
