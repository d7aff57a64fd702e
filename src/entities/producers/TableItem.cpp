/*
 * Ties one production to one picture on the map. Set shows or hides the object, Fit gives picture
 * and tap box their size, and TryClaim takes the product out of the owning table's queue. The
 * table decides what the icon holds; the icon itself lets go of it only while claiming.
 */
#include "entities/producers/TableItem.h"

#include "camera/InputRestrictions.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"
#include "engine/scene/BoxCollider.h"
#include "entities/producers/ItemTableController.h"
#include "state/entities/EntityBase.h"
#include "state/player/Player.h"

FIELDS(TableItem)

// A picture of that many pixels gets that scale.
static constexpr float targetSize = 128, targetScale = 0.4f;
// In the parent's units; it reaches toward the viewer.
static constexpr Vector3 TapBox{0.5f, 0.5f, 1};

ItemTableController* TableItem::Owner() const { return owner; }
void TableItem::SetOwner(ItemTableController* table) { owner = table; }
EntityProduction* TableItem::Drop() const { return drop; }

void TableItem::Set(EntityProduction* production, Sprite* picture) {
    drop = production;
    Set(picture);
}

void TableItem::Set(Sprite* picture) {
    GetObject().SetActive(picture);
    SpriteRenderer& renderer = GetObject().GetOrAddComponent<SpriteRenderer>();
    // Hiding leaves the old sprite on the renderer, so showing the same one again needs no new
    // fit.
    if (!picture || picture == renderer.GetSprite()) return;
    renderer.SetSprite(picture);
    Fit();
}

void TableItem::SetClickable(bool value) {
    if (!value) return DestroyNow(GetComponent<BoxCollider>());
    GetObject().GetOrAddComponent<BoxCollider>().isTrigger = true;
    // A new box has no fitting size yet; Fit derives it from the picture's scale.
    Fit();
}

void TableItem::SetAutoScale(bool value) {
    autoScale = value;
    Fit();
}

void TableItem::Fit() {
    auto* renderer = GetComponent<SpriteRenderer>();
    if (!autoScale || !renderer || !renderer->GetSprite()) return;
    Vector2 pixels = renderer->GetSprite()->PixelSize();
    // The longer side counts: 256 by 128 pixels give 128 / 256 * 0.4 = 0.2.
    float scale = targetSize / std::max(pixels.x, pixels.y) * targetScale;
    GetObject().SetLocalScale(Vector3(scale));
    if (auto* box = GetComponent<BoxCollider>()) {
        // The box is scaled along with the object, so dividing cancels that out: at scale 0.2 a
        // width of 2.5 is again 0.5 for the parent.
        box->size = TapBox / scale;
        box->center = {0, 0, -box->size.z / 2};
    }
}

bool TableItem::TryClaim() {
    // Held in a local too, so that the product can be put back if the queue refuses. A production
    // that is no EntityDrop can't be claimed.
    Ref<EntityDrop> product = dynamic_cast<EntityDrop*>(drop.Get());
    ComponentJobQueueData* queue = owner ? owner->Data() : nullptr;
    if (!product || !queue || !Player::IsCurrent(queue->Entity()->GetPlayer())) return false;

    // So that the table empties this icon, and not another one of the same product.
    drop = nullptr;
    if (queue->ClaimDrop(product, {.one = owner->IsSplit()})) return true;
    drop = product;
    return false;
}

void TableItem::OnEnable() { InputRestrictions::ClickTransfer.AddOnce<&TableItem::RedirectLongPress>(this); }
void TableItem::OnDisable() { InputRestrictions::ClickTransfer.Remove<&TableItem::RedirectLongPress>(this); }

void TableItem::RedirectLongPress(SceneObject*& target, bool isLongPress) {
    // The target is passed by reference, so replacing it here sends the press to the table's
    // object.
    if (isLongPress && owner && target == &GetObject()) target = &owner->GetObject();
}
