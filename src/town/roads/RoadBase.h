#pragma once

#include "core/data/SoundId.h"
#include "engine/scene/Component.h"
#include "engine/system/Json.h"
#include "state/items/Item.h"
#include "town/roads/RoadPoint.h"

class EntityData;
class IMapObject;
class Node;
class Player;
class RoadFlag;

// A road that the player lays point by point, drawn as one flat mesh. Its object stands on a cell's centre, or a point
// wouldn't cover whole cells.
//
// While it is edited, new points are drawn at once, but they are neither paid for, nor tagged on the map, nor saved.
// They become part of the road with ConfirmChanges, and go with CancelChanges.
class RoadBase : public Component {
    OBJECT(RoadBase, Component)
public:
    using PointMap = std::map<std::string, RoadPoint::Shared, std::less<>>;
    using PointList = std::vector<RoadPoint::Shared>;

    // A straight line of authored points, with both ends.
    struct Run {
        RECORD(Run)
        Vector2 From, To;
        bool NotDeleted = false;
    };

    // With how many points were paid for.
    static inline Event<int> OnRoadBuyed;
    // The player may delete the part that he has selected.
    static inline Event<RoadBase&> OnDeleteModeActivated;
    Event<> OnPointAdded;

    // Gives the map the tags of both roads anew, and works out where they cross. Whichever of them was loaded or
    // changed last, a street's rim is a sidewalk, and what stood on the ground before is there again.
    static void RefreshAll();
    // After that.
    static inline Event<> OnTagsChanged;

    float CellWidth = 1, CellHeight = 1;  // of a point, along x and z
    std::vector<RoadPoint> InitPoints;    // of a new farm; those NotDeleted, of every farm
    std::vector<Run> InitRuns;            // more of them
    std::vector<RoadPointSettings> Settings;
    int requiredLevelForEditing = 0;  // for deleting
    Ref<EntityData> roadEntity;       // what the shop sells; its price is that of one point
    std::string serializedTag;
    SoundId soundOnPoint;
    std::vector<Ref<RoadFlag>> flags;

    const PointMap& Points() const { return points; }
    const PointList& UnconfirmedPoints() const { return unconfirmedPoints; }
    // The one that was laid or selected last.
    const RoadPoint::Shared& CurrentPoint() const { return currentPoint; }
    bool IsEditMode() const { return isEditMode; }

    // The points

    // Both cut toward zero.
    static std::string PointAddress(float x, float y);
    bool HavePoint(Vector2 position) const { return points.contains(PointAddress(position.x, position.y)); }
    void AddPoint(RoadPoint::Shared point);
    void RemovePoint(const RoadPoint::Shared& point);
    virtual bool HaveNeiberhoods(const RoadPoint& point) const;
    // With copies of them, in place of what is there.
    void Init(const std::vector<RoadPoint>& initial);
    void Init(const std::vector<Vector2>& positions);
    virtual void ReCalPointTypes();
    // Draws it anew. Settings that are given stay.
    void ReBuild(bool autoUpdateTypes = true, const std::vector<RoadPointSettings>* settings = nullptr);

    virtual void SetTags(const RoadPoint&) {}
    virtual void DeleteTags(const RoadPoint& point);

    // Editing

    void EditModeOn();
    virtual void EditModeOff();
    // Where it can't lie, nothing happens.
    virtual void TryCreatePoint(Vector3 worldPosition);
    void TryCreatePoint(Vector2 screenPoint);
    virtual void CheckCross(const RoadPoint&) {}
    virtual void RefreshFlags() {}
    // Of all that is unconfirmed.
    virtual Item GetPrice() const;
    // Forced: it has been paid. A refused payment cancels.
    virtual void ConfirmChanges(bool forced);
    virtual void CancelChanges();

    // Null when there is none.
    RoadPoint::Shared GetRoadPoint(Vector3 worldPosition);
    // The straight part through a point, up to junctions and to what can't be deleted.
    PointList GetLine(const RoadPoint::Shared& point) const;
    void SelectRoadPart();
    // The part that is selected, a frame later.
    virtual Routine Delete();
    void Delete(const PointList& line);

    // Saving

    JsonObject Serialize(Player& player) const;
    void Deserialize(Player& player, const JsonObject& data);

protected:
    RoadBase() = default;
    void OnWake() override;
    void OnStart() override;
    virtual void Player_OnActiveChanged(Player&) {}

    // None where it can't lie.
    RoadPoint::Shared NewPoint(Vector3 worldPosition);
    void Lay(RoadPoint::Shared point);
    RoadPoint::Shared PointAt(Vector2 position) const;
    bool HasNeighbourAt(const RoadPoint& point, Vector2 step) const { return HavePoint(point.Point + step); }

    // A farm from the time before it had roads may have buildings where a new one has a road.
    void LeaveOutBuiltOver();

    // Of the local player's farm, for his way home from a friend's.
    JsonObject currentData = nullptr;

private:
    // A new road comes out of the shop as a building does.
    bool MapOnIsNodeAvailable(IMapObject& object, Node& node);
    void GameCameraOnClick(bool clicksAllowed);
    void StopEditing();
    void ReadPoints(const JsonArray& saved);
    void AddFixedPoints();

    PointMap points;
    PointList unconfirmedPoints;
    RoadPoint::Shared currentPoint;
    bool isEditMode = false;
    bool isAsAuthored = false;  // nothing was saved of it
};
