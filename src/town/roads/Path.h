#pragma once

#include "town/roads/RoadBase.h"

class Highway;

// The footpath. A point covers one cell, and may cross the street: there it keeps a piece on each rim, and the band
// between them stays the street's.
class Path : public RoadBase {
    OBJECT(Path, RoadBase)
public:
    // The newest; null when there is none.
    static Path* Instance() { return instance; }

    // Street points that this edit has made crossings.
    PointList RoadCrossPoints;

    // What a new street covers.
    void MarkCrossings();

    using RoadBase::TryCreatePoint;
    void TryCreatePoint(Vector3 worldPosition) override;
    void CheckCross(const RoadPoint& point) override;
    void ReCalPointTypes() override;
    void SetTags(const RoadPoint& point) override;
    void DeleteTags(const RoadPoint& point) override;
    // Only what lies outside the street costs anything.
    Item GetPrice() const override;
    void ConfirmChanges(bool forced) override;
    void CancelChanges() override;
    void RefreshFlags() override;
    // Whether it leads on from a street.
    bool HaveNeiberhoods(const RoadPoint& point) const override;

protected:
    void OnWake() override;
    void Player_OnActiveChanged(Player& player) override { Deserialize(player, currentData); }

private:
    void OnProfileLoaded(Player&, bool /*isFirstLoad*/);
    // None for a point that belongs to the street.
    static std::optional<RoadPointType> TypeOnStreet(const RoadPoint& point, const Highway& street);

    static inline Ref<Path> instance;
};
