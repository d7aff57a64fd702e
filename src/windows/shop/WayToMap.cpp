/*
 * Leads the player from the shop's cards to the spot on the map where a kind belongs, and moves
 * the map if the shop hides that spot. Prepare tries the rows of the shop until MakeRoom accepts
 * one; Show answers a tapped card with a text, a moving hand and, at the end, MakeRoom as well.
 * MakeRoom gathers the candidate places, sorts them from the middle of the free part of the map
 * and has MapPatch show the nearest. The time of the last scroll is shared by these paths and
 * keeps the map still for a while, unless a row was asked for.
 */
#include "windows/shop/WayToMap.h"

#include "camera/GameCamera.h"
#include "core/language/Language.h"
#include "engine/draw/Camera.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Input.h"
#include "engine/system/Screen.h"
#include "engine/ui/Frame.h"
#include "entities/construction/EntityBuilder.h"
#include "entities/producers/EntityFarm.h"
#include "entities/producers/EntityYard.h"
#include "presentation/tweens/TweenScaleMulti.h"
#include "state/entities/EntityData.h"
#include "state/entities/PlayerEntities.h"
#include "ui/pointers/FloatingGUI.h"
#include "ui_widgets/messages/SoaringText.h"
#include "windows/parts/MapPatch.h"
#include "windows/shop/ShopItemInfo.h"
#include "windows/shop/ShopWindow.h"
#include "world/map/Map.h"
#include "world/objects/ComponentMapObjectData.h"
#include "world/objects/MapObject.h"

FIELDS(WayToMap, advice, besideShop)

// So long he is taken to be looking for a place himself.
static constexpr double SecondsOfOwnSearch = 20;
// LeadingSeconds times both the text in Say and the hand in Lead, so the two end together.
static constexpr float PulseSeconds = 1.2f, LeadingSeconds = 4;

void WayToMap::OnWake() {
    GameCamera::OnScrollBegin.Add<&WayToMap::OnScrolled>(this);
    EntityYard::OnArrivalShown.Add<&WayToMap::OnArrivalShown>(this);
}

void WayToMap::OnScrolled() { scrolled = Clock::Now(); }
// With no scroll so far this is false. A scroll 19 seconds ago still counts, one 20 seconds ago no
// longer does.
bool WayToMap::HasJustScrolled() const { return scrolled && Clock::Now() - *scrolled < SecondsOfOwnSearch; }

// What is let go before the threshold goes back to the shop.
Vector2 WayToMap::Covered() const {
    // The larger of the two counts: with a shop 500 pixels wide and the threshold at pixel 640,
    // the covered part reaches to 640. Nothing is covered from below, hence the 0.
    return {std::max(ShopWindow::Instance()->Width(), ShopItem::popTreshold * float(Screen::Size().x)), 0};
}

// As far as the shop leaves it free.
Vector3 WayToMap::MiddleOfMap() const {
    // On a screen 1600 wide with 600 covered, x is (1600 + 600) / 2 = 1100, halfway between the
    // shop's edge at 600 and the right edge of the screen.
    return GameCamera::PointScreen2World((Vector2(Screen::Size()) + Covered()) / 2.f);
}

// The shop has come back from the purchase already.
void WayToMap::OnArrivalShown(Vector2& covered) {
    // With the shop closed, the caller's own value stays as it is.
    if (GetComponent<WindowBase>()->IsOpened()) covered = Covered();
}

void WayToMap::Prepare(std::span<const ShopItem::Info> rows) {
    // A row with Pump set is the only one tried, even if it can't be bought. Without one the rows
    // are tried in order, and the first for which MakeRoom returns true ends the search, also when
    // its place was in sight already.
    const auto asked = std::ranges::find_if(rows, &ShopItem::Info::Pump);
    for (const ShopItem::Info& row : asked != rows.end() ? std::span(&*asked, 1) : rows)
        if (row.Buyable.IsSuccess() && MakeRoom(*row.Data, row.Pump ? Finding::Anywhere : Finding::UnderShop)) return;
}

void WayToMap::Show(const ShopItem& card) {
    for (SceneObject* part : advice)
        TweenScaleMulti::Begin(*part, PulseSeconds, Vector3(1),
                               {Vector3(1), Vector3(1.12f), Vector3(1), Vector3(1.12f), Vector3(1)});
    Say(Language::Get("shop_drag"));
    FloatingGUI::HandBegin(this, &card.GetObject(), EaseType::EaseInOutBack);
    // After a recent scroll no yard is looked for, and the hand leads to the free area beside the
    // shop, as it does for goods without a yard.
    const EntityYard* yard = HasJustScrolled() ? nullptr : EntityAnimal::FindYard(card.Entity(), MiddleOfMap());
    FloatingGUI::HandAppend(this, yard ? yard->ViewGameObject() : &besideShop->GetObject());
    // The first press ends the leading early. If the time runs out before, StopLeading has to take
    // this listener off.
    GameCamera::OnPreClick.AddOnce<&WayToMap::OnPressed>(this);
    StartRoutine(leading, Lead());
    if (!HasJustScrolled()) MakeRoom(*card.Entity(), Finding::Anywhere);
}

void WayToMap::Say(const std::string& text) const { SoaringText::ShowAnchored(text, LeadingSeconds, besideShop); }

Routine WayToMap::Lead() {
    co_await Seconds(LeadingSeconds);
    StopLeading();
}

// Reached from the timer, from a press and from OnDisable, so it also runs when no leading is
// under way.
void WayToMap::StopLeading() {
    leading.Stop();
    FloatingGUI::Hide(this);
    GameCamera::OnPreClick.Remove<&WayToMap::OnPressed>(this);
}

// Null for an entity without map data or without an object on the map; the callers leave such
// entities out.
static MapObject* ViewOf(const EntityBase& entity) {
    const auto* map = entity.GetData<ComponentMapObjectData>();
    return map ? map->GetMapObject() : nullptr;
}

// Where the next field fits beside the others.
static std::vector<Bounds> GroundBeside(std::span<EntityBase* const> fields) {
    std::vector<Bounds> free;
    for (const EntityBase* field : fields) {
        MapObject* view = ViewOf(*field);
        if (!view) continue;
        // The product is taken per component, so the step is the field's own size along one axis:
        // a field 3 wide at x 10 tries x 13 and x 7. Places that aren't free are dropped.
        for (Vector3 side : {AxisRight, -AxisRight, AxisForward, -AxisForward})
            if (const Vector3 place = field->Position() + side * view->MapSize(); Map::CheckFreeSpace(view, place))
                free.push_back(view->BoundingBoxCeiledFor(place));
    }
    return free;
}

// Nearest first, so front() is the place closest to the point.
static void SortFrom(std::vector<Bounds>& boxes, Vector3 point) {
    std::ranges::sort(boxes, {}, [&](const Bounds& box) { return glm::distance(box.center, point); });
}

// False for goods that go anywhere.
bool WayToMap::MakeRoom(EntityData& kind, Finding finding) const {
    const GameCamera* camera = GameCamera::Instance();
    // A lesson moves the map itself, and nobody may do so under a finger.
    if (!camera || GameCamera::IsRestricted(GameCamera::Restrictions::UI) || Input::PointerHeld()) return false;

    const Vector2 covered = Covered();
    const Vector3 middle = MiddleOfMap();
    const auto fields = PlayerEntities::Current()->GetEntities<EntityFarm>(&kind).ToVector();
    std::vector<EntityBase*> neighbours(fields.begin(), fields.end());
    // The one that he has just let go is still being built: the next goes beside it.
    if (!fields.empty())
        for (EntityBuilder* site : PlayerEntities::Current()->GetEntities<EntityBuilder>(&kind))
            neighbours.push_back(site);
    // With no field of the kind yet, the neighbours are empty and only a yard can supply a place.
    std::vector<Bounds> places = GroundBeside(neighbours);
    if (const EntityYard* yard = EntityAnimal::FindYard(&kind, middle))
        if (const MapObject* view = ViewOf(*yard)) places.push_back(view->BoundingBox());
    if (places.empty()) return false;

    SortFrom(places, middle);
    // One place in sight is enough, even if it isn't the nearest.
    if (std::ranges::any_of(places, [&](const Bounds& place) { return camera->SeesBeside(place, covered); }))
        return true;
    // At a tab the map moves only for a nearest place that the shop itself hides; one that lies
    // off the screen elsewhere is left alone. True still tells Prepare to stop here.
    if (finding == Finding::UnderShop && (HasJustScrolled() || !IsUnderShop(places.front()))) return true;

    // The chosen place goes in first and the finished fields join it. Sorted by distance from that
    // place, it stays in front at distance 0, with its closest fields behind it.
    std::vector<Bounds> patch{places.front()};
    for (const EntityFarm* field : fields)
        if (const MapObject* view = ViewOf(*field)) patch.push_back(view->BoundingBox());
    SortFrom(patch, places.front().center);
    MapPatch::Show(MapPatch::Beside(covered, patch), covered);
    return true;
}

// Also with a part of it.
bool WayToMap::IsUnderShop(const Bounds& place) const {
    // The left corner decides, so a partly covered place counts: with 600 covered, a corner at 580
    // and a middle at 640 give true. A middle left of the screen, or above or below the shop's
    // rectangle, gives false.
    const Camera& eye = *GameCamera::GetCamera();
    const Vector3 leftCorner(place.Min().x, place.center.y, place.Max().z);
    const Vector2 middle(eye.WorldToScreen(place.center));
    const Rect shop = Frame::Of(GetObject()).ScreenRect();
    return middle.x >= 0 && eye.WorldToScreen(leftCorner).x < Covered().x && middle.y >= shop.y &&
           middle.y < shop.Max().y;
}
