#include "app/Sights.h"

#include "camera/bubbles/BubbleIcon.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Screen.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Frame.h"
#include "state/entities/PlayerEntities.h"
#include "support/WorldTouches.h"
#include "ui/windows/GUIManager.h"
#include "ui_widgets/tiles/DragItemPrefab.h"
#include "windows/shop/ShopItem.h"
#include "world/map/Map.h"

namespace Sights {

namespace {

bool IsOnScreen(Vector2 point) {
    return point.x >= 0 && point.y >= 0 && point.x < Screen::Size().x && point.y < Screen::Size().y;
}

bool IsOnWorld(Vector2 point) { return IsOnScreen(point) && !EventSystem::Current()->ObjectAt(point); }

bool Reaches(Vector2 point, const SceneObject& widget) {
    for (SceneObject* hit = EventSystem::Current()->ObjectAt(point); hit; hit = hit->Parent())
        if (hit == &widget) return true;
    return false;
}

template <class Handler> void Gather(SceneObject& object, std::string_view below, Points& points) {
    if (!object.IsActiveInScene()) return;
    if (object.Name() == below) below = "";
    if (below.empty() &&
        std::ranges::any_of(object.Components(), [](Component* part) { return Handlers::Running<Handler>(*part); })) {
        Vector2 centre = Frame::Of(object).ScreenRect().Center();
        if (IsOnScreen(centre) && Reaches(centre, object)) points.push_back(centre);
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
        if (IsOnScreen(point)) points.push_back(point);
    }
    return points;
}

Points Entities(const std::function<bool(EntityBase&)>& test) {
    Points points;
    for (EntityBase* entity : PlayerEntities::Active()->GetEntities(test))
        if (Vector2 point = WorldTouches::ScreenPoint(entity->Position()); IsOnWorld(point)) points.push_back(point);
    return points;
}

}

Points Buttons() { return Widgets<IClickHandler>(); }
Points ButtonsOf(std::string_view name) { return Widgets<IClickHandler>(name); }
Points ShopRows() { return Widgets<ShopItem>(); }
Points Tiles() { return Widgets<DragItemPrefab>(); }

Points Bubbles() { return PointsOf(Scenes::FindAll<Bubble>()); }

Points BubblesWith(const Icons& icon) {
    auto bubbles = Scenes::FindAll<BubbleIcon>();
    std::erase_if(bubbles, [&](BubbleIcon* bubble) { return bubble->GetSprite() != ExIcons::GetSprite(icon); });
    return PointsOf(bubbles);
}

Points Buildings() {
    return Entities([](EntityBase&) { return true; });
}

Points Selected() {
    IMapObject* selected = Map::CurrentSelected();
    return selected ? Points{WorldTouches::ScreenPoint(selected->GetSceneObject().Position())} : Points{};
}

Points Workplaces() {
    return Entities([](EntityBase& entity) { return entity.GetData<ComponentJobQueueData>() != nullptr; });
}

}
