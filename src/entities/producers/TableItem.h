#pragma once

#include "engine/scene/Component.h"
#include "entities/producers/ITableItem.h"
#include "world/map/IClickable.h"

class ItemTableController;
namespace Engine {
class Sprite;
}

// One icon of an item table, beside its sprite renderer. Its object is active while it shows something.
// A long press on it goes to the building.
class TableItem : public Component, public IClickable, public ITableItem {
    OBJECT(TableItem, Component)
public:
    static inline Event<TableItem&> OnClick;

    ItemTableController* Owner() const;
    void SetOwner(ItemTableController* table);

    EntityProduction* Drop() const override;
    // No picture hides the icon.
    void Set(EntityProduction* production, Sprite* picture);
    // Another picture for the same production.
    void Set(Sprite* picture);
    void Reset() { Set(nullptr, nullptr); }

    // A clickable icon has a box for taps.
    void SetClickable(bool value);
    // Whatever their sizes, pictures then look equally large.
    void SetAutoScale(bool value);

    void OnTap() override { OnClick(*this); }
    // Only a product of the local player's; of a split one, a piece.
    bool TryClaim() override;

    void OnEnable() override;
    void OnDisable() override;

private:
    void Fit();
    void RedirectLongPress(SceneObject*& target, bool isLongPress);

    Ref<ItemTableController> owner;
    Ref<EntityProduction> drop;
    bool autoScale = true;
};
