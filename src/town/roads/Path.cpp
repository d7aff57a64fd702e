/*
 * Lays the footpath cell by cell and settles how it meets the street. Points marked IsCross get
 * their type from the street's rim in ReCalPointTypes, and those that fall on the band are taken
 * off the path and handed to the street's PathInside. RoadCrossPoints holds the street points this
 * edit has turned into crossings, so that CancelChanges can turn them back. Tags give way to the
 * street: a sidewalk cell keeps its tag.
 */
#include "town/roads/Path.h"

#include "economy/shop/ExShop.h"
#include "engine/object/Fields.h"
#include "state/player/Player.h"
#include "town/roads/Highway.h"
#include "town/roads/RoadFlag.h"
#include "world/map/Map.h"

FIELDS(Path)

static RoadPoint::Shared FindStreetUnder(const RoadPoint& point) {
    Highway* street = Highway::Instance();
    RoadPoint::Shared under = street ? street->GetRoadPoint(point.PointToWorld3D()) : nullptr;
    // The lookup snaps to the street's grid, so what it finds must still prove that it covers the
    // point.
    return under && under->NodesContainPoint(point) ? under : nullptr;
}

void Path::OnWake() {
    Base::OnWake();
    instance = this;
    Player::OnAfterLoaded.Add<&Path::OnProfileLoaded>(this);
}

void Path::OnProfileLoaded(Player&, bool) {
    // Tags go first: once a built-over point has been left out, its cells could no longer be found
    // through it.
    for (const auto& [key, point] : Points()) DeleteTags(*point);
    LeaveOutBuiltOver();
    RefreshAll();
}

// Laying

void Path::TryCreatePoint(Vector3 worldPosition) {
    RoadPoint::Shared point = NewPoint(worldPosition);
    if (!point) return;
    // Any tag but Normal marks the point for now; TypeOnStreet leaves the type alone if no street
    // turns out to lie under it.
    point->IsCross = (*point->GetPointNodes().begin())->Tags() != Node::Tag::Normal;
    Lay(std::move(point));
}

void Path::CheckCross(const RoadPoint& point) {
    Highway* street = Highway::Instance();
    if (!street) return;
    for (const auto& [key, crossed] : street->Points()) {
        // Points that are crossings already are passed over, so the list holds just those that
        // CancelChanges has to reset.
        if (crossed->IsCross || !Highway::IsStraight(*crossed) || !crossed->NodesContainPoint(point)) continue;
        crossed->IsCross = true;
        RoadCrossPoints.push_back(crossed);
        street->ReBuild();
    }
}

void Path::MarkCrossings() {
    // Marks are added here and not taken away.
    for (const auto& [key, point] : Points()) point->IsCross = point->IsCross || FindStreetUnder(*point);
}

Item Path::GetPrice() const {
    Item one = ExShop::Price(roadEntity);
    // With five unconfirmed points, two of them on the street, three are paid for.
    auto outside =
        std::ranges::count_if(UnconfirmedPoints(), [](const auto& point) { return !FindStreetUnder(*point); });
    return Item(one.Id(), one.Count() * double(outside));
}

void Path::ConfirmChanges(bool forced) {
    // Before the base compares the street with the footpath, and keeps those that are crossed.
    if (forced) RoadCrossPoints.clear();
    Base::ConfirmChanges(forced);
}

void Path::CancelChanges() {
    // The marks are reset before the street is rebuilt, or it would be drawn with crossings that
    // have gone.
    for (const RoadPoint::Shared& point : RoadCrossPoints) point->IsCross = false;
    RoadCrossPoints.clear();
    if (Highway* street = Highway::Instance()) street->ReBuild();
    Base::CancelChanges();
}

void Path::RefreshFlags() {
    for (RoadFlag* flag : flags) {
        flag->GetObject().SetActive(true);
        flag->MoveToDefault();
    }
}

bool Path::HaveNeiberhoods(const RoadPoint& point) const {
    const Highway* street = Highway::Instance();
    if (!street) return false;
    const std::array<Vector2, 4> steps{Vector2(CellWidth, 0), {-CellWidth, 0}, {0, CellHeight}, {0, -CellHeight}};
    return std::ranges::any_of(street->Points(), [&](const auto& entry) {
        return std::ranges::any_of(steps, [&](Vector2 step) {
            RoadPoint::Shared next = PointAt(point.Point + step);
            return next && !entry.second->NodesContainPoint(*next);
        });
    });
}

// Types

void Path::ReCalPointTypes() {
    const Highway* street = Highway::Instance();
    // Repeats until a round removes nothing. Each further round has lost at least one point, so
    // the loop ends.
    for (bool isSettled = false; !isSettled;) {
        Base::ReCalPointTypes();
        if (!street) return;
        // Collected first, because erasing from the map while walking through it would break the
        // iteration.
        PointList swallowed;
        for (const auto& [key, point] : Points()) {
            if (!point->IsCross || point->Type == RoadPointType::CrossRailway) continue;
            if (auto type = TypeOnStreet(*point, *street)) point->Type = *type;
            else swallowed.push_back(point);
        }
        // Its neighbours have other types without it.
        isSettled = swallowed.empty();
        for (const RoadPoint::Shared& point : swallowed) {
            Highway::Instance()->PathInside.push_back(point);
            RemovePoint(point);
            DeleteTags(*point);
        }
    }
}

std::optional<RoadPointType> Path::TypeOnStreet(const RoadPoint& point, const Highway& street) {
    RoadPoint::Shared under = FindStreetUnder(point);
    if (!under) return point.Type;
    NodeArea nodes = under->GetPointNodes();
    if (nodes.Count() != 9) return point.Type;

    // Where the cell lies in the street's 3 × 3, from -1 to 1. With the street's lowest cell at
    // (10, 10), the path cell (10, 11) gives (-1, 0), the rim at low x.
    Vector2Int side = point.GetPointNodes().Cells().Min() - nodes.Cells().Min() - 1;
    auto isOpen = [&](Vector2 way) {
        return !street.HavePoint(under->Point + way * Vector2(street.CellWidth, street.CellHeight));
    };
    // CrossLR is crossed at its z rims alone, CrossTB at its x rims alone. Other types try x
    // first, so a corner cell takes its x side if no street follows there.
    if (under->Type != RoadPointType::CrossLR) {
        if (side.x < 0 && isOpen({-1, 0})) return RoadPointType::CrossRight;
        if (side.x > 0 && isOpen({1, 0})) return RoadPointType::CrossLeft;
        if (under->Type == RoadPointType::CrossTB) return std::nullopt;
    }
    if (side.y < 0 && isOpen({0, -1})) return RoadPointType::CrossTop;
    if (side.y > 0 && isOpen({0, 1})) return RoadPointType::CrossBottom;
    // What is left lies on the band, or on a rim where the street goes on.
    return std::nullopt;
}

// Tags

void Path::SetTags(const RoadPoint& point) {
    NodeArea nodes = point.GetPointNodes();
    if (nodes.Count() != 1) return;
    Node& node = **nodes.begin();
    // On a sidewalk the street's tag stays, which is why RefreshAll tags the street first.
    if (node.Walkable() && node.Tags() != Node::Tag::Sidewalk) node.SetTags(Node::Tag::Path);
}

void Path::DeleteTags(const RoadPoint& point) {
    for (Node* node : point.GetPointNodes())
        if (node->Tags() == Node::Tag::Path) Map::Instance()->RestoreTags(*node);
}
