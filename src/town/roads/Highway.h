#pragma once

#include "town/roads/RoadBase.h"

// The street. A point covers 3 × 3 cells: a band of road through the middle, and sidewalks around it.
class Highway : public RoadBase {
    OBJECT(Highway, RoadBase)
public:
    // The newest; null when there is none.
    static Highway* Instance() { return instance; }

    // The nearest centre of a point; where there is none, the position itself.
    static Vector3 GetNearestRoadPoint(Vector3 position, bool nonDeletedOnly);

    const std::vector<Node*>& SidewalkNodes() const { return sidewalkNodes; }
    void AddToSidewalk(Node& node);
    // What a new street has taken from the footpath while it was edited.
    PointList PathInside;

    static bool IsStraight(const RoadPoint& point);
    // A straight piece is a crossing as long as a footpath lies on it. Its tags and its look are renewed.
    void RefreshCrosses();

    void SetTags(const RoadPoint& point) override;
    void DeleteTags(const RoadPoint& point) override;
    void ReCalPointTypes() override;
    void RefreshFlags() override;
    void EditModeOff() override;

protected:
    void OnWake() override;
    void Player_OnActiveChanged(Player& player) override { Deserialize(player, currentData); }

private:
    static inline Ref<Highway> instance;

    std::vector<Node*> sidewalkNodes;
};
