/*
 * Moves one tweened value between 1 at rest and 0.6 while held, and derives both the fade and the
 * lift from it. Each forward play restores the sprites before backing them up again, so the
 * backups hold undimmed colours. Arriving back at rest pumps the object and ends the component.
 * The constructor raises the sorting group by one order and EndNow lowers it again, so the
 * component must leave through EndNow.
 */
#include "world/objects/DragFeedback.h"

#include "engine/draw/SortingGroup.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"
#include "world/map/Map.h"
#include "world/objects/ComponentMapObjectData.h"
#include "world/objects/MapObject.h"

FIELDS(DragFeedbackSettings, leastAlpha)
FIELDS(DragFeedback)

static constexpr float Resting = 1, Held = 0.6f, Speed = 2.5f;
static constexpr float LiftHeight = 0.5f;
static constexpr int OrdersPerLayer = 100;

DragFeedback::DragFeedback(MapObject& dragged)
    : dragged(&dragged), group(dragged.GetObject().GetComponentBelow<SortingGroup>(true)) {
    if (group) group->SetSortingOrder(group->SortingOrder() + 1);
    if (dragged.Data() && dragged.Data()->RaiseWhenDrag) {
        lifted = dragged.GetObject().Children().front();
        lowPoint = lifted->LocalPosition();
    }
    if (const auto* settings = Map::Instance() ? Map::Instance()->GetComponent<DragFeedbackSettings>() : nullptr)
        leastAlpha = settings->leastAlpha;
    Set(Resting, Resting, Held, Speed, Speed, {}, {this, [this](bool forward) { OnArrived(forward); }});
}

// It may be on its way back from the last drag, since when the object can have got other sprites.
void DragFeedback::PlayForward() {
    RestoreSprites();
    BringSpritesForward();
    ApplyValue();
    Base::PlayForward();
}

void DragFeedback::SkipToEnd() {
    // On the way back the end includes the removal, so the arrival is run directly.
    if (Direction()) SetToFinished();
    else OnArrived(false);
}

void DragFeedback::ApplyValue() {
    // At 0.6 the factor is 0.36: an opaque sprite fades to 0.36, or to leastAlpha if that is
    // larger, and the lift is 0.5 * 0.64 = 0.32.
    const float factor = value * value, alpha = std::max(factor, leastAlpha);
    for (const SpriteInfoBackup& backup : backups)
        if (backup.sprite) backup.sprite->SetColor(backup.color.WithAlpha(backup.color.a * alpha));
    if (lifted) lifted->SetLocalPosition(lowPoint + AxisUp * (LiftHeight * (1 - factor)));
}

void DragFeedback::OnArrived(bool forward) {
    if (forward) return;
    if (dragged) dragged->Pump();
    EndNow();
}

void DragFeedback::EndNow() {
    ResetToBeginning();
    RestoreSprites();
    if (group) group->SetSortingOrder(group->SortingOrder() - 1);
    DestroyNow(this);
}

// The layers up to the default one become bands of orders above that layer's own sprites.
void DragFeedback::BringSpritesForward() {
    for (SpriteRenderer* sprite : GetObject().GetComponentsBelow<SpriteRenderer>(true)) {
        SortingLayer layer = sprite->GetSortingLayer();
        backups.push_back({sprite, sprite->GetColor(), layer, sprite->SortingOrder()});
        if (layer > SortingLayer::Default) continue;
        // A Ground sprite of order 7 gets band 1 and so order 107; the next layer gets band 2.
        // Bands stay apart only while orders span less than a hundred.
        int band = int(layer) - int(SortingLayer::Ground) + 1;
        sprite->SetSortingLayer(SortingLayer::Default);
        sprite->SetSortingOrder(sprite->SortingOrder() + band * OrdersPerLayer);
    }
}

void DragFeedback::RestoreSprites() {
    // The exchange empties the list first, so a further call finds nothing to do, as on the first
    // drag.
    for (const SpriteInfoBackup& backup : std::exchange(backups, {})) {
        if (!backup.sprite) continue;
        backup.sprite->SetColor(backup.color);
        backup.sprite->SetSortingLayer(backup.layer);
        backup.sprite->SetSortingOrder(backup.order);
    }
}
