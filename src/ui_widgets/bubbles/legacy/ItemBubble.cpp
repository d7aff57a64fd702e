/*
 * Shows an icon with a bonus or a count, and hides its owner when the drag it listens to ends.
 * Each setter picks the drag that fits its use.
 */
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
    drag.Stop();
    drag.To<&Self::OnDragEnd>(Map::OnDragEnd);
}

void ItemBubble::SetReciept(int count, Sprite* sprite) {
    icon->SetSprite(sprite);
    Set(std::to_string(count));
    panesTransform->SetLocalPosition(RecipePlace);
    // OnEnable listens to the map's drag, so that has to be dropped before the tile's drag takes
    // its place.
    drag.Stop();
    drag.To<&Self::OnDragEnd>(DragItemPrefab::OnDragEnd);
}

void ItemBubble::OnEnable() {
    Base::OnEnable();
    drag.To<&Self::OnDragEnd>(Map::OnDragEnd);
}

void ItemBubble::OnDisable() {
    drag.Stop();
    Base::OnDisable();
}

void ItemBubble::OnDragEnd() {
    drag.Stop();
    Bubbles::Hide(Owner());
}
