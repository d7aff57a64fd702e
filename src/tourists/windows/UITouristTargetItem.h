#pragma once

#include "ui/lists/GUIItem.h"
#include "windows/parts/ShownPrice.h"

namespace Engine {
class Button;
class Image;
}
class ComponentJobQueueData;
class EntityAttraction;
class EntityBase;
class EntityJob;
class EntityTourist;
class ModeSwitcher;

// A place at an attraction. A tap on an empty one looks for somebody who would like to come; on one whose tourist
// waits, it shows what he wants; and while he stays, it ends his time for premium currency.
class UITouristTargetItem : public GUIItem {
    OBJECT(UITouristTargetItem, GUIItem)
public:
    enum class Mode { Empty, Waiting, Staying };

    // Without a tourist the place is empty.
    using GUIItem::Init;
    void Init(EntityBase& attraction, EntityTourist* tourist);
    void OnTap();

    EntityTourist* Target() const;

    void OnWake() override;
    void OnDisable() override { Follow(nullptr); }

private:
    void Follow(ComponentJobQueueData* queue);
    void RefreshTimer(ComponentJobQueueData& queue, EntityJob& job);
    void FindGuest() const;

    Ref<Image> mobIcon;
    Ref<Button> tapButton;
    Ref<Text> timer, speedupPrice;
    Ref<SceneObject> speedupPriceIcon;
    Ref<ModeSwitcher> modes;

    Ref<EntityBase> owner;
    Ref<EntityTourist> target;
    Ref<ComponentJobQueueData> followed;
    ShownPrice lastPrice{0};
};
