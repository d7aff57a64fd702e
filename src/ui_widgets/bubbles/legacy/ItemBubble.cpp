#include "ui_widgets/bubbles/legacy/ItemBubble.h"

#include "camera/bubbles/Bubbles.h"
#include "engine/object/Fields.h"
#include "engine/ui/Image.h"
#include "ui_widgets/tiles/DragItemPrefab.h"
#include "world/map/Map.h"

FIELDS(ItemBubble, icon, panesTransform)

static const Vector3 BonusPlace{-1.5f, 0, 0}, RecipePlace{0, 0.5f, 0};

void ItemBubble::Set(float bonus, Sprite* sprite) {
    icon->SetSprite(sprite);
    Set(bonus);
    panesTransform->SetLocalPosition(BonusPlace);
    DragItemPrefab::OnDragEnd.Remove<&ItemBubble::OnTileDragEnd>(this);
}

void ItemBubble::SetReciept(int count, Sprite* sprite) {
    icon->SetSprite(sprite);
    Set(std::to_string(count));
    panesTransform->SetLocalPosition(RecipePlace);
    Map::OnDragEnd.Remove<&ItemBubble::OnMapDragEnd>(this);
    DragItemPrefab::OnDragEnd.AddOnce<&ItemBubble::OnTileDragEnd>(this);
}

void ItemBubble::OnEnable() {
    Base::OnEnable();
    Map::OnDragEnd.AddOnce<&ItemBubble::OnMapDragEnd>(this);
}

void ItemBubble::OnDisable() {
    Map::OnDragEnd.Remove<&ItemBubble::OnMapDragEnd>(this);
    Base::OnDisable();
}

void ItemBubble::OnMapDragEnd(IMapObject&, bool&) {
    Map::OnDragEnd.Remove<&ItemBubble::OnMapDragEnd>(this);
    Bubbles::Hide(Owner());
}

void ItemBubble::OnTileDragEnd(int, bool) {
    DragItemPrefab::OnDragEnd.Remove<&ItemBubble::OnTileDragEnd>(this);
    Bubbles::Hide(Owner());
}
