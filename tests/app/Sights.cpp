/*
 * Turns what is on the screen now into points to aim at, each with a name that alike things share.
 * Widgets come from a walk down the tree under GUIManager, bubbles from a search of the scenes,
 * entities from the active PlayerEntities. For widgets and buildings the point is then checked by
 * asking what a finger would hit there, so that covered ones drop out. Nothing is kept between
 * calls, and a point goes stale as soon as the camera or a window moves.
 */
#include "app/Sights.h"

#include "camera/bubbles/BubbleIcon.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/draw/Camera.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Screen.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Frame.h"
#include "state/entities/EntityDatabase.h"
#include "state/entities/EntityView.h"
#include "state/entities/PlayerEntities.h"
#include "support/WorldTouches.h"
#include "ui/windows/GUIManager.h"
#include "ui_widgets/tiles/DragItemPrefab.h"
#include "windows/shop/ShopItem.h"
#include "world/links/EntityGUIManager.h"
#include "world/map/Map.h"

namespace Sights {

namespace {

bool IsOnScreen(Vector2 point) {
    return point.x >= 0 && point.y >= 0 && point.x < Screen::Size().x && point.y < Screen::Size().y;
}

bool IsOnWorld(Vector2 point) { return IsOnScreen(point) && !EventSystem::Current()->ObjectAt(point); }

// The hit may be a child, such as the label on a button, so the search climbs from it until it
// meets the widget or runs out of parents.
bool Reaches(Vector2 point, const SceneObject& widget) {
    for (SceneObject* hit = EventSystem::Current()->ObjectAt(point); hit; hit = hit->Parent())
        if (hit == &widget) return true;
    return false;
}

// The widget's own name comes first, then those above it: a Button in a Row in a List begins with
// Button<Row<List, which the buttons of all such rows share.
std::string PathOf(const SceneObject& widget) {
    std::string path = widget.Name();
    for (const SceneObject* above = widget.Parent(); above; above = above->Parent()) path += '<' + above->Name();
    return path;
}

template <class Handler> void Gather(SceneObject& object, std::string_view below, Points& points) {
    if (!object.IsActiveInScene()) return;
    // This empties a copy, for the object and what lies below it; its siblings go on looking for
    // the name.
    if (object.Name() == below) below = "";
    if (below.empty() &&
        std::ranges::any_of(object.Components(), [](Component* part) { return Handlers::Running<Handler>(*part); })) {
        Vector2 centre = Frame::Of(object).ScreenRect().Center();
        // A widget whose centre is covered or off the screen is left out, even if an edge of it
        // could still be touched.
        if (IsOnScreen(centre) && Reaches(centre, object)) points.push_back({centre, PathOf(object)});
    }
    for (SceneObject* child : object.Children()) Gather<Handler>(*child, below, points);
}

template <class Handler> Points Widgets(std::string_view below = "") {
    Points points;
    Gather<Handler>(GUIManager::Instance()->GetObject(), below, points);
    return points;
}

Points PointsOf(const auto& bubbles) {
    Points points;
    for (Bubble* bubble : bubbles) {
        SceneObject* face = bubble->GetObject().FindChild("body/face");
        Vector2 point = WorldTouches::ScreenPoint((face ? face : &bubble->GetObject())->Position());
        if (IsOnScreen(point)) points.push_back({point, bubble->GetObject().Name()});
    }
    return points;
}

// Things of one sort open the same window.
std::string SortOf(const EntityBase& entity) {
    if (const WindowBase* window = EntityGUIManager::WindowOf(entity)) return std::string(window->DynamicType().name);
    const DatabaseCategory category = entity.GetEntityData().Category();
    return Format("{0} of {1}", entity.DynamicType().name, EntityDatabase::Instance().GetCategoryName(category));
}

// A little above its foot, where even the flattest has its picture.
Vector2 PointOf(const EntityBase& entity) { return WorldTouches::ScreenPoint(entity.Position() + Vector3(0, 0.2f, 0)); }

// No widget and nothing taller covers it.
bool IsSeen(const EntityBase& entity) {
    const Vector2 point = PointOf(entity);
    // A widget in front would take the finger before the map does, so the ray is cast only past
    // this check.
    if (!IsOnWorld(point)) return false;
    const SceneObject* hit = Map::GetScreenPointObject(Camera::Main()->ScreenToRay(point), 0);
    const EntityView* view = hit ? hit->GetComponentAbove<EntityView>() : nullptr;
    return view && view->Entity() == &entity;
}

// Checks no screen edge itself: the test alone decides, and one that accepts everything also gives
// points outside the screen.
Points Entities(const std::function<bool(EntityBase&)>& test) {
    Points points;
    for (EntityBase* entity : PlayerEntities::Active()->GetEntities(test))
        points.push_back({PointOf(*entity), SortOf(*entity)});
    return points;
}

}

Points Buttons() { return Widgets<IClickHandler>(); }
Points ButtonsOf(std::string_view name) { return Widgets<IClickHandler>(name); }
Points ShopRows() {
    Points rows = Widgets<ShopItem>();
    for (Sight& row : rows) {
        // Alike rows would share one path, so the item is looked up again at the point and its
        // entity gives the name. A row without an entity keeps its path.
        const SceneObject* hit = EventSystem::Current()->ObjectAt(row.point);
        const ShopItem* item = hit ? hit->GetComponentAbove<ShopItem>() : nullptr;
        if (item && item->Entity()) row.name = item->Entity()->Name();
    }
    return rows;
}
Points Tiles() { return Widgets<DragItemPrefab>(); }

Points Bubbles() { return PointsOf(Scenes::FindAll<Bubble>()); }

Points BubblesWith(const Icons& icon) {
    auto bubbles = Scenes::FindAll<BubbleIcon>();
    std::erase_if(bubbles, [&](BubbleIcon* bubble) { return bubble->GetSprite() != ExIcons::GetSprite(icon); });
    return PointsOf(bubbles);
}

Points Village() {
    return Entities([](EntityBase&) { return true; });
}
Points Buildings() { return Entities(&IsSeen); }

Points Selected() {
    IMapObject* selected = Map::CurrentSelected();
    return selected ? Points{{WorldTouches::ScreenPoint(selected->GetSceneObject().Position()), "selected"}} : Points{};
}

Points Workplaces() {
    return Entities([](EntityBase& entity) { return entity.GetData<ComponentJobQueueData>() && IsSeen(entity); });
}

}
