#pragma once

#include "engine/object/Listening.h"
#include "engine/ui/PointerEvent.h"
#include "ui/scrolling/PooledScrollPanelItem.h"

namespace Engine {
class Image;
class Text;
}
class ComponentJobQueueData;
class EntityJob;
class EntityTourist;
class GUIList;

// A tourist in the list of the centre: what he has seen and wishes to see, and how long he still stays inside. A tap
// leads to him, or to where he is.
class UITouristCenterItem : public PooledScrollPanelItem, public IClickHandler {
    OBJECT(UITouristCenterItem, PooledScrollPanelItem)
public:
    void OnShow() override;
    void OnHide() override;
    void OnPointerClick(PointerEvent& event) override;

private:
    EntityTourist* Tourist() const { return Data().As<EntityTourist>(); }
    void Follow(ComponentJobQueueData* queue);
    void RefreshTimer(ComponentJobQueueData& queue, EntityJob& job);
    void EndRefresh(ComponentJobQueueData&, EntityJob&) { OnShow(); }
    void ShowWishes(const EntityTourist& tourist);

    Ref<Image> icon;
    Ref<Text> mobName, timer;
    Ref<GUIList> targets;  // of UITouristCenterItemIcons

    Listening heard{this};
};
