/*
 * Keeps a road's points in a map by address, and derives their types, the mesh, the tags on the
 * map and the saved data from them. In an edit, NewPoint checks a place and Lay puts the point
 * both on the road and on the unconfirmed list; ConfirmChanges takes payment and clears that list,
 * CancelChanges removes its points from the road. Deserialize replaces the whole road with saved
 * or authored points. Street and footpath depend on each other's tags and marks, so after a
 * lasting change RefreshAll brings both up to date in a fixed order.
 */
#include "town/roads/RoadBase.h"

#include "camera/GameCamera.h"
#include "core/geometry/ExSprites.h"
#include "economy/pricing/Payment.h"
#include "economy/shop/EntityBuildData.h"
#include "economy/shop/ExShop.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "presentation/effects/AudioController.h"
#include "state/entities/EntityBase.h"
#include "state/player/PlayerData.h"
#include "town/roads/Highway.h"
#include "town/roads/Path.h"
#include "town/roads/RoadFlag.h"
#include "town/roads/RoadsView.h"
#include "town/roads/UIRoadEdit.h"
#include "world/map/Map.h"
#include "world/objects/MapObject.h"
#include "world/objects/SelectionHighlight.h"

FIELDS(RoadBase, CellWidth, CellHeight, InitPoints, InitRuns, Settings, requiredLevelForEditing, roadEntity,
       serializedTag, soundOnPoint, flags)
FIELDS(RoadBase::Run, From, To, NotDeleted)

void RoadBase::OnWake() {
    std::vector<RoadPoint> authored;
    for (const Run& run : InitRuns) {
        Vector2 cell{CellWidth, CellHeight}, way = run.To - run.From;
        // A run from (0, 0) to (6, 0) with cells 3 wide has two steps and gives points at 0, 3 and
        // 6. A run without length gives its one point.
        int steps = RoundTo(std::max(std::abs(way.x) / cell.x, std::abs(way.y) / cell.y));
        for (int step = 0; step <= steps; ++step) {
            RoadPoint& point = authored.emplace_back(run.From + glm::sign(way) * cell * float(step), *this);
            point.NotDeleted = run.NotDeleted;
        }
    }
    // What is authored alone lies over the runs.
    InitPoints.insert(InitPoints.begin(), authored.begin(), authored.end());
    // Their points are in InitPoints now; runs left here would be laid out again if this ran
    // twice.
    InitRuns.clear();
}

void RoadBase::OnStart() {
    Player::OnActiveChanged.Add<&RoadBase::Player_OnActiveChanged>(this);
    GameCamera::OnClick.Add<&RoadBase::GameCameraOnClick>(this);
    Map::IsNodeAvailable.Add<&RoadBase::MapOnIsNodeAvailable>(this);
    PlayerData::SerializationSubscribe(
        serializedTag, this, [this](Player& player) { return JsonValue(Serialize(player)); },
        [this](Player& player, const JsonValue& data) { Deserialize(player, data.AsObject()); });
}

// The points

std::string RoadBase::PointAddress(float x, float y) { return Format("{0}_{1}", TruncateTo(x), TruncateTo(y)); }

// Positions that truncate alike share an address: 2.2 and 2.9 find the same point. Whoever needs
// the exact place must compare Point too.
RoadPoint::Shared RoadBase::PointAt(Vector2 position) const {
    auto found = points.find(PointAddress(position.x, position.y));
    return found == points.end() ? nullptr : found->second;
}

void RoadBase::AddPoint(RoadPoint::Shared point) {
    if (!point) return;
    // A point already at this address is replaced. The address is read before the assignment
    // empties the pointer.
    points[PointAddress(point->Point.x, point->Point.y)] = std::move(point);
    OnPointAdded();
}

void RoadBase::RemovePoint(const RoadPoint::Shared& point) {
    if (point) points.erase(PointAddress(point->Point.x, point->Point.y));
}

bool RoadBase::HaveNeiberhoods(const RoadPoint& point) const {
    return HasNeighbourAt(point, {CellWidth, 0}) || HasNeighbourAt(point, {-CellWidth, 0}) ||
           HasNeighbourAt(point, {0, CellHeight}) || HasNeighbourAt(point, {0, -CellHeight});
}

void RoadBase::Init(const std::vector<RoadPoint>& initial) {
    // Neither tags nor the unconfirmed list are touched, so the old points' tags must be taken
    // back beforehand.
    points.clear();
    for (const RoadPoint& point : initial) AddPoint(std::make_shared<RoadPoint>(point, this));
}

void RoadBase::Init(const std::vector<Vector2>& positions) {
    points.clear();
    for (Vector2 position : positions) AddPoint(std::make_shared<RoadPoint>(position, *this));
}

void RoadBase::ReCalPointTypes() {
    for (auto& [key, point] : points) {
        // This type comes from the authored points and can't be told from the neighbours.
        if (point->Type == RoadPointType::CrossRailway) continue;
        // A bool times a flag's number gives that flag or 0. Neighbours on both sides along x add
        // up to Left + Right, and the neighbour at +x counts as Left.
        point->Type = RoadPointType(HasNeighbourAt(*point, {CellWidth, 0}) * int(RoadPointType::Left) +
                                    HasNeighbourAt(*point, {-CellWidth, 0}) * int(RoadPointType::Right) +
                                    HasNeighbourAt(*point, {0, -CellHeight}) * int(RoadPointType::Top) +
                                    HasNeighbourAt(*point, {0, CellHeight}) * int(RoadPointType::Bottom));
    }
}

// Of the lower left corner, and on against the clock.
static std::array<Vector2, 4> CornerUvs(const RoadPointSettings& look) {
    const Rect uv = ExSprites::UVs(look.sprite.Get(), Vector2(0.5f));
    std::array corners{uv.Min(), Vector2(uv.Max().x, uv.y), uv.Max(), Vector2(uv.x, uv.Max().y)};
    // Turns the list by one place: corners 0 1 2 3 become 3 0 1 2 for right and 1 2 3 0 for left.
    // Right wins if both are set, and flips apply to the turned list.
    if (look.rotateRight) std::ranges::rotate(corners, corners.end() - 1);
    else if (look.rotateLeft) std::ranges::rotate(corners, corners.begin() + 1);
    if (look.flipX) corners = {corners[1], corners[0], corners[3], corners[2]};
    // Swaps 0 with 3 and 1 with 2, so lower and upper corners change places.
    if (look.flipY) std::ranges::reverse(corners);
    return corners;
}

void RoadBase::ReBuild(bool autoUpdateTypes, const std::vector<RoadPointSettings>* settings) {
    if (settings) Settings = *settings;
    // Comes before the points are counted and drawn, since an override may remove some. It also
    // happens when there is no renderer.
    if (autoUpdateTypes) ReCalPointTypes();
    auto* renderer = GetComponent<MeshRenderer>();
    if (!renderer || Settings.empty()) return;

    std::vector<Vector3> vertices;
    std::vector<Vector2> uvs;
    std::vector<uint32_t> triangles;
    vertices.reserve(points.size() * 4);
    uvs.reserve(points.size() * 4);
    triangles.reserve(points.size() * 6);
    for (const auto& [key, point] : points) {
        const RoadPointSettings& look = point->GetPointSetting(Settings);
        if (look.sprite) renderer->UseSprite(*look.sprite);
        auto first = uint32_t(vertices.size());
        // Two triangles share the corners 0 and 2. For the third point first is 8, which gives 10
        // 9 8 and 8 11 10. They run against the order in which the corners are added below.
        for (uint32_t corner : {2, 1, 0, 0, 3, 2}) triangles.push_back(first + corner);

        Vector2 low = point->GetPointRect().Min(), high = point->GetPointRect().Max();
        for (Vector2 corner : {low, {high.x, low.y}, high, {low.x, high.y}})
            vertices.push_back({corner.x, 0, corner.y});
        for (Vector2 uv : CornerUvs(look)) uvs.push_back(uv);
    }
    Mesh& mesh = renderer->EditMesh();
    // A road that has lost its last point ends up with an empty mesh, not its former one.
    mesh.Clear();
    mesh.SetPositions(vertices);
    mesh.SetUvs(uvs);
    mesh.SetTriangles(triangles);
}

// Tags

void RoadBase::DeleteTags(const RoadPoint& point) {
    for (Node* node : point.GetPointNodes()) Map::Instance()->RestoreTags(*node);
}

void RoadBase::RefreshAll() {
    Highway* street = Highway::Instance();
    Path* footpath = Path::Instance();
    // The street leaves cells tagged Path as they are, so these tags must go before it can make
    // its rims sidewalk again.
    if (footpath)
        for (const auto& [key, point] : footpath->points) footpath->DeleteTags(*point);
    if (street) street->RefreshCrosses();
    if (footpath) {
        // The marks need the street's points, and the rebuild after them drops footpath points
        // that lie on the band.
        footpath->MarkCrossings();
        footpath->ReBuild();
        // What lay only on the band has gone, and crosses nothing any more.
        if (street) street->RefreshCrosses();
        for (const auto& [key, point] : footpath->points) footpath->SetTags(*point);
    }
    // Away from home the points shown belong to another farm and must not replace the player's own
    // data.
    for (RoadBase* road : std::initializer_list<RoadBase*>{street, footpath})
        if (road && Player::Current() && Player::IsAtHome()) road->currentData = road->Serialize(*Player::Current());
    OnTagsChanged();
}

// Editing

void RoadBase::EditModeOn() {
    isEditMode = true;
    auto* window = WindowBase::GetElement<UIRoadEdit>();
    if (!window) return;
    // Without it there would be no way out.
    window->OpenForced();
    // The window begins with an unforced confirmation, so payment comes before anything is made
    // lasting.
    window->Init(*this, {this, [this] { ConfirmChanges(false); }}, {this, [this] { CancelChanges(); }});
}

void RoadBase::EditModeOff() {
    for (RoadFlag* flag : flags)
        if (flag) flag->GetObject().SetActive(false);
    isEditMode = false;
}

RoadPoint::Shared RoadBase::NewPoint(Vector3 worldPosition) {
    // Building a point from a world position snaps it to the grid, so the tests below compare grid
    // places.
    RoadPoint point(worldPosition, *this);
    // A new footpath point on a street's band has left the road again, but a finger may still rest on it.
    bool isLaid = HavePoint(point.Point) || std::ranges::any_of(unconfirmedPoints, [&](const RoadPoint::Shared& laid) {
                      return laid->Point == point.Point;
                  });
    return isLaid || !point.IsAvailible() ? nullptr : std::make_shared<RoadPoint>(point);
}

void RoadBase::Lay(RoadPoint::Shared point) {
    // Set before RefreshFlags, which may place the flags by the current point. The point is also
    // on the road before CheckCross and ReBuild, so that both see it.
    currentPoint = point;
    unconfirmedPoints.push_back(point);
    AddPoint(point);
    AudioController::Play(soundOnPoint);
    CheckCross(*point);
    ReBuild();
    RefreshFlags();
}

void RoadBase::TryCreatePoint(Vector3 worldPosition) {
    if (auto point = NewPoint(worldPosition)) Lay(std::move(point));
}

void RoadBase::TryCreatePoint(Vector2 screenPoint) {
    if (isEditMode) TryCreatePoint(GameCamera::PointScreen2World(screenPoint));
}

Item RoadBase::GetPrice() const {
    const EntityBuildData* pack = ExShop::GetPack(roadEntity, Player::Current());
    if (!pack) return Item(Item::CoinID(), 0);
    // With a price of 20 and three unconfirmed points this asks for 60. Without a pack it is 0
    // coins.
    return Item(pack->Item.Id(), pack->Item.Count() * double(unconfirmedPoints.size()));
}

void RoadBase::ConfirmChanges(bool forced) {
    // The first call just starts the payment, and success calls back with true. Both calls are
    // virtual, so an override sees each of them.
    if (!forced)
        return Payment::Pay(GetPrice(), {this, [this] { ConfirmChanges(true); }}, {this, [this] { CancelChanges(); }},
                            &GetObject());
    // The count is taken while the list is still full.
    OnRoadBuyed(int(unconfirmedPoints.size()));
    for (const auto& [key, point] : points) SetTags(*point);
    // Must be empty before RefreshAll, whose Serialize leaves out what is still unconfirmed.
    unconfirmedPoints.clear();
    EditModeOff();
    RefreshAll();
}

void RoadBase::CancelChanges() {
    // These points were not tagged yet, so no tags need restoring.
    for (const RoadPoint::Shared& point : unconfirmedPoints) RemovePoint(point);
    unconfirmedPoints.clear();
    currentPoint = nullptr;
    EditModeOff();
    ReBuild();
}

void RoadBase::StopEditing() {
    // Deserialize calls this whether or not an edit is going on.
    if (!isEditMode) return;
    if (auto* window = WindowBase::GetElement<UIRoadEdit>(); window && window->IsOpened()) window->Close(true);
    CancelChanges();
}

bool RoadBase::MapOnIsNodeAvailable(IMapObject& object, Node& node) {
    const auto* onMap = dynamic_cast<const MapObject*>(&object);
    // This handler objects to nothing but the road's own shop entity; for other objects it answers
    // true.
    const EntityBase* entity = onMap ? onMap->Entity() : nullptr;
    // The whole tile: in half of the places whose own cells are free, the nearest one reaches into a log or a house.
    return !entity || !roadEntity || &entity->GetEntityData() != roadEntity ||
           RoadPoint(node.WorldPosition(), *this).IsAvailible();
}

void RoadBase::GameCameraOnClick(bool clicksAllowed) {
    if (!clicksAllowed || !Player::IsAtHome() || Map::IsDragging() || RoadsView::IsAsking()) return;
    std::vector<SceneObject*> found;
    Map::GetScreenPointObjects(found);
    if (!found.empty()) return;
    // During an edit a click lays a point. While another road is being edited, it doesn't select a
    // part of this one either.
    if (isEditMode) return TryCreatePoint(GameCamera::PointMouse());
    if (UIRoadEdit::IsEditing()) return;
    SelectRoadPart();
    if (currentPoint && !currentPoint->NotDeleted && Player::Current()->Level() >= requiredLevelForEditing)
        OnDeleteModeActivated(*this);
}

// Parts of a road

RoadPoint::Shared RoadBase::GetRoadPoint(Vector3 worldPosition) {
    Vector2 snapped = RoadPoint(worldPosition, *this).Point;
    RoadPoint::Shared point = PointAt(snapped);
    // The address alone would accept a point that merely truncates alike, so the exact place is
    // compared.
    return point && point->Point == snapped ? point : nullptr;
}

RoadBase::PointList RoadBase::GetLine(const RoadPoint::Shared& point) const {
    PointList line;
    if (!point || point->NotDeleted) return line;
    line.push_back(point);
    Vector2 along{-CellWidth, 0}, across{0, CellHeight};
    // The line is taken along x if there is a neighbour on either side, otherwise along z.
    if (!HasNeighbourAt(*point, along) && !HasNeighbourAt(*point, -along))
        along = {0, CellHeight}, across = {CellWidth, 0};
    // Goes both ways until a gap, a fixed point or a point with a neighbour to the side, which is
    // left out. With points at x 0, 3, 6 and 9 and a branch at 9, starting from 3 gives 3, 0, 6.
    // The starting point itself isn't tested for a branch.
    for (Vector2 step : {along, -along})
        for (RoadPoint::Shared next = PointAt(point->Point + step);
             next && !next->NotDeleted && !HasNeighbourAt(*next, across) && !HasNeighbourAt(*next, -across);
             next = PointAt(next->Point + step))
            line.push_back(next);
    return line;
}

void RoadBase::SelectRoadPart() {
    currentPoint = GetRoadPoint(GameCamera::PointMouse());
    PointList line = GetLine(currentPoint);
    auto* highlight = SelectionHighlight::Instance();
    // The line is also empty when there is no current point, so past this test it can be
    // dereferenced.
    if (line.empty() || !highlight) return;

    bool alongX = HasNeighbourAt(*currentPoint, {CellWidth, 0}) || HasNeighbourAt(*currentPoint, {-CellWidth, 0});
    Vector3 size{CellWidth, 0, CellHeight};
    (alongX ? size.x : size.z) *= float(line.size());
    Vector3 least = currentPoint->PointToWorld3D();
    for (const RoadPoint::Shared& point : line) least = glm::min(least, point->PointToWorld3D());
    // From the centre of the lowest point to the middle of the line: three points 3 wide, the
    // first at 0, give a size of 9 and a centre at 0 + (9 - 3) * 0.5 = 3.
    highlight->ShowHighlight(least + (size - Vector3(CellWidth, 0, CellHeight)) * 0.5f, size);
}

Routine RoadBase::Delete() {
    co_await NextFrame();
    Delete(GetLine(currentPoint));
    // Removing a footpath can end a crossing on the street, so both roads are worked out again.
    RefreshAll();
}

void RoadBase::Delete(const PointList& line) {
    for (const RoadPoint::Shared& point : line) {
        // The list still holds the point after it has left the map, so its tags can be taken back
        // next.
        RemovePoint(point);
        DeleteTags(*point);
    }
    ReBuild();
}

// Saving

JsonObject RoadBase::Serialize(Player&) const {
    JsonArray saved;
    for (const auto& [key, point] : points) {
        // Fixed points come back from InitPoints in AddFixedPoints, and unpaid ones must not be
        // saved.
        if (point->NotDeleted || std::ranges::count(unconfirmedPoints, point)) continue;
        // ReadPoints expects this order. The type isn't saved, as it is worked out from the
        // neighbours.
        saved.Add(JsonArray({point->Point.x, point->Point.y, point->IsCross}));
    }
    return {{serializedTag, saved}};
}

void RoadBase::Deserialize(Player& player, const JsonObject& data) {
    // Comes first, so that no unconfirmed points of the old road are carried over to the new one.
    StopEditing();
    if (Player::IsAtHome() && Player::IsCurrent(&player)) currentData = data;
    // The cells are found through the points, so tags are restored before the points are cleared.
    for (const auto& [key, point] : points) DeleteTags(*point);
    points.clear();
    currentPoint = nullptr;

    const JsonValue& saved = data[serializedTag];
    // Anything but an array counts as nothing saved; an empty array is a road whose points were
    // all deleted, and stays so.
    isAsAuthored = !saved.IsArray();
    if (!isAsAuthored) {
        ReadPoints(saved.AsArray());
        AddFixedPoints();
    } else {
        Init(InitPoints);
    }
    for (const auto& [key, point] : points) SetTags(*point);
    ReBuild();
}

void RoadBase::LeaveOutBuiltOver() {
    // The exchange lets this work once per load, and not at all for a road that was saved. Fixed
    // points stay even where a building stands.
    if (!std::exchange(isAsAuthored, false)) return;
    std::erase_if(points, [](const auto& entry) {
        return !entry.second->NotDeleted && RoadPoint::IsEntitysPlace(entry.second->PointToWorld3D());
    });
}

void RoadBase::ReadPoints(const JsonArray& saved) {
    const Map* map = Map::Instance();
    // On a map of 60 × 40 cells, 2401 entries are refused before the first is read.
    if (map && saved.Count() > size_t(map->Size().x * map->Size().y))
        throw std::runtime_error("The road has more points than the map has cells");
    for (const JsonValue& value : saved) {
        JsonArray parts = value.AsArray();
        // A short entry is logged and skipped, and the rest are still read.
        if (parts.Count() < 3) {
            Log::Error("Error when deserializting the road. Point doesn't have 3 values: " + value.ToJson(), this);
            continue;
        }
        auto coordinate = [&](size_t i) { return parts[i].Within(0.f, -Map::FarthestSaved, Map::FarthestSaved); };
        auto point = std::make_shared<RoadPoint>(Vector2(coordinate(0), coordinate(1)), *this);
        // Between the points of its grid, a road's parts would have no end.
        if (RoadPoint(point->PointToWorld3D(), *this).Point != point->Point || point->GetPointNodes().IsEmpty())
            continue;
        // A third value that isn't a bool counts as no crossing.
        point->IsCross = parts[2].As<bool>().value_or(false);
        AddPoint(std::move(point));
    }
}

void RoadBase::AddFixedPoints() {
    for (const RoadPoint& fixed : InitPoints) {
        if (!fixed.NotDeleted) continue;
        RoadPoint::Shared loaded = PointAt(fixed.Point);
        if (!loaded) {
            AddPoint(std::make_shared<RoadPoint>(fixed, this));
            continue;
        }
        // A saved point at this place keeps its crossing mark and becomes fixed. The railway type
        // has to be set again, because the save holds no types.
        loaded->NotDeleted = true;
        if (fixed.Type == RoadPointType::CrossRailway) loaded->Type = fixed.Type;
    }
}
