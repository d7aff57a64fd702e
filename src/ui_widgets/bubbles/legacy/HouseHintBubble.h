#pragma once

#include "camera/bubbles/Bubble.h"
#include "engine/object/Listening.h"

namespace Engine {
class Image;
class Text;
}
class EntityDrop;
class EntityView;
class IMapObject;
class NodeArea;

// What a producer yields, shown until the drag on the map ends. Today's game doesn't use it.
class HouseHintBubble : public Bubble {
    OBJECT(HouseHintBubble, Bubble)
public:
    void Set(EntityView& view);
    // The factors go by item kind id.
    void SetHouseInfo(const EntityDrop& drop, const std::map<int, double>& factors = {});
    RoutineHandle Hide() override;

private:
    void Refresh();
    void OnDragCellProgress(IMapObject&, const NodeArea&, bool) { Refresh(); }
    void OnDragEnd(IMapObject&, bool&);

    Ref<Image> icon;
    Ref<Text> textProfit, textBonus;

    Ref<EntityView> entityView;
    Listening drag{this};
};
