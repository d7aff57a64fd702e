#pragma once

#include "core/language/StringLocale.h"
#include "engine/scene/Component.h"

namespace Engine {
class Sprite;
}
class BubbleNode;
class EntityData;
class RoadBase;

// Above the roads in the scene: what is bought in the shop as a road begins its editing, and a part that is selected
// can be deleted through the bubble over it.
class RoadsView : public Component {
    OBJECT(RoadsView, Component)
public:
    // The question is open.
    static bool IsAsking() { return instance && instance->isDeleteMode; }

private:
    void OnWake() override;
    bool OnStartEditMode(EntityData& kind, Vector3 position);
    void OnBought(int pointCount);
    void DeleteModeActivated(RoadBase& road);
    void AskToDelete();
    void DeleteModeOff();
    void Reset();
    bool OnClickBeginCharge();
    void HideOffer();

    static inline Ref<RoadsView> instance;

    StringLocale deleteRoadTag = "delete_road";
    Ref<Sprite> deleteSprite;
    Ref<::BubbleNode> BubbleNode;

    std::vector<Ref<RoadBase>> roads;
    Ref<RoadBase> deletedRoad;
    bool isDeleteMode = false;
};
