/*
 * Turns a written name into an entity, a widget, a point of the ground or a pixel. OnScreen joins
 * it all: Anywhere tries the ground and its entities first, then the widgets, and an entity that a
 * passer-by covers gets a higher point instead. Widgets are found by a walk through the active
 * objects below each canvas's root, which may skip levels that the path leaves out. Nothing is
 * remembered between calls, so each answer fits the moment at which it was asked; what isn't found
 * comes back as null or an empty optional.
 */
#include "app/NamedThings.h"

#include "camera/GameCamera.h"
#include "engine/draw/Camera.h"
#include "engine/scene/BoxCollider.h"
#include "engine/system/Screen.h"
#include "engine/system/Strings.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "entities/characters/EntityCitizen.h"
#include "state/entities/EntityDatabase.h"
#include "state/entities/PlayerEntities.h"
#include "tourists/clickers/ClickerObject.h"
#include "ui_widgets/tiles/ItemPrefab.h"
#include "windows/shop/ShopWindow.h"
#include "world/map/Map.h"

namespace NamedThings {

namespace {

// Splits "field:3" into "field" and 3. Without a number after the last colon the whole text stays
// the name. It only views the caller's text, which must outlive it.
struct Name {
    explicit Name(std::string_view written) : text(written) {
        const size_t colon = written.rfind(':');
        if (auto number = colon == written.npos ? std::nullopt : ParseNumber<int>(written.substr(colon + 1)))
            text = written.substr(0, colon), ordinal = *number;
    }

    std::string_view text;
    int ordinal = 0;  // 0 for any
};

// The object's own name comes first. On an object with a tile the tile's entry then decides alone,
// and a shop row beside it isn't asked.
bool GoesBy(const SceneObject& object, std::string_view name) {
    if (object.Name() == name) return true;
    if (auto* tile = object.GetComponent<ItemPrefab>()) return tile->Entry() && tile->Entry()->Name() == name;
    auto* row = object.GetComponent<ShopItem>();
    return row && row->Entity() && row->Entity()->Name() == name;
}

// "met" counts the objects that went by the first step's name.
SceneObject* FindShown(SceneObject& object, std::span<const Name> steps, int& met) {
    if (!object.IsActiveInScene()) return nullptr;
    const Name& step = steps.front();
    // The count goes up at each object of that name, also at those passed over. For
    // "tiles/tile:2", "tiles" starts a fresh count for what is below it; the first "tile" makes it
    // 1 and is passed, the second makes it 2 and is returned.
    const bool isStep = GoesBy(object, step.text) && (++met == step.ordinal || step.ordinal == 0);
    if (isStep && steps.size() == 1) return &object;
    int metBelow = 0;
    for (SceneObject* child : object.Children())
        if (SceneObject* found = FindShown(*child, steps.subspan(isStep), isStep ? metBelow : met)) return found;
    return nullptr;
}

// The shop has rows only for what is in sight, so "Shop/cafe" first turns to that tab and scrolls there.
void TurnShopTo(std::string_view path) {
    ShopWindow* shop = ShopWindow::Instance();
    const auto steps = Split(path, '/');
    // Does nothing unless the open shop is the path's first step by its own object name, so other
    // paths leave the shop as it is.
    if (!shop || !shop->IsOpened() || steps.size() < 2 || steps[0] != shop->GetObject().Name()) return;
    EntityData* kind = EntityDatabase::Instance()[steps[1]];
    if (auto listed = kind ? shop->GetItemPath(kind) : std::nullopt; listed && !shop->GetItemObject(*listed))
        shop->JumpTo(*kind);
}

std::optional<Vector2> Anywhere(std::string_view name) {
    // Without a camera a place on the ground has no pixel, and the name is tried as a widget.
    if (auto place = OnGround(name); place && GameCamera::GetCamera())
        return Vector2(GameCamera::GetCamera()->WorldToScreen(*place));
    TurnShopTo(name);
    SceneObject* widget = Widget(name);
    if (!widget) return {};
    // The shop may just have turned to another row, so frames are laid out anew before one is
    // measured.
    Layout::Update();
    if (auto* frame = widget->GetComponent<Frame>()) return frame->ScreenRect().Center();
    // From afar a bubble grows up and away from its place.
    if (const auto* touched = widget->GetComponentBelow<BoxCollider>())
        return Vector2(GameCamera::GetCamera()->WorldToScreen(touched->WorldBounds().center));
    return Vector2(GameCamera::PointObject2Screen(widget));
}

}

SceneObject* Widget(std::string_view path) {
    const auto written = Split(path, '/');
    const std::vector<Name> steps(written.begin(), written.end());
    // Most canvases stand below another, or beside it.
    std::vector<const SceneObject*> searched;
    for (Canvas* canvas : Canvas::All()) {
        SceneObject* root = &canvas->GetObject();
        while (root->Parent()) root = root->Parent();
        // Several canvases can share a root; each root is searched once, and an ordinal counts
        // within one root, not across them.
        if (std::ranges::count(searched, root)) continue;
        searched.push_back(root);
        int met = 0;
        if (SceneObject* found = FindShown(*root, steps, met)) return found;
    }
    return nullptr;
}

EntityBase* Entity(std::string_view written) {
    const Name name(written);
    const PlayerEntities* farm = PlayerEntities::Active();
    const EntityData* kind = farm ? EntityDatabase::Instance()[name.text] : nullptr;
    if (!kind) return nullptr;
    const std::vector<EntityBase*> all = farm->GetEntities(kind).ToVector();
    // A plain name has ordinal 0 and gets index 0, as does "field:1"; "field:3" gets index 2, and
    // beyond the last one there is null.
    const size_t index = size_t(std::max(name.ordinal, 1) - 1);
    return index < all.size() ? all[index] : nullptr;
}

std::optional<Vector3> OnGround(std::string_view name) {
    if (name.starts_with('@')) {
        const auto numbers = Split(name.substr(1), ',');
        const auto x = ParseNumber<float>(numbers.front()), z = ParseNumber<float>(numbers.back());
        // For "@8" front and back are the same number, so the count of parts must be tested too.
        return numbers.size() == 2 && x && z ? std::optional(Vector3(*x, 0, *z)) : std::nullopt;
    }
    // A little above its foot, where even the flattest has its picture.
    constexpr Vector3 aboveFoot(0, 0.2f, 0);
    if (const EntityBase* entity = Entity(name)) return entity->Position() + aboveFoot;
    for (const ClickerObject* collectable : ClickerObject::Existing())
        if (collectable->GetObject().Name() == name) return collectable->GetObject().Position() + aboveFoot;
    return {};
}

// Looks up from the object that was hit to the view that owns it; null without a map, a hit or a
// view.
static const EntityBase* EntityAt(Vector2 point) {
    const SceneObject* hit =
        Map::Instance() ? Map::GetScreenPointObject(Camera::Main()->ScreenToRay(point), 0) : nullptr;
    const EntityView* view = hit ? hit->GetComponentAbove<EntityView>() : nullptr;
    return view ? view->Entity() : nullptr;
}

bool IsBehindPasserBy(const EntityBase& entity, Vector2 point) {
    const auto* citizen = dynamic_cast<const EntityCitizen*>(EntityAt(point));
    return citizen && citizen != &entity && citizen->GetUnit() && citizen->CanMove();
}

// Where a wall or a roof can be touched over the head of whoever greets before the house.
static std::optional<Vector2> HigherUp(const EntityBase& entity) {
    // From low to high, the first height at which the entity itself is what a tap would hit. When
    // none is, OnScreen has no point to give.
    for (float height : {0.8f, 1.4f, 2.f}) {
        const Vector2 point(GameCamera::GetCamera()->WorldToScreen(entity.Position() + Vector3(0, height, 0)));
        if (EntityAt(point) == &entity) return point;
    }
    return {};
}

std::optional<Vector2> OnScreen(std::string_view name) {
    std::optional<Vector2> point = Anywhere(name);
    if (const EntityBase* entity = Entity(name); entity && point && IsBehindPasserBy(*entity, *point))
        point = HigherUp(*entity);
    const Vector2 size(Screen::Size());
    return point && Rect{0, 0, size.x, size.y}.Contains(*point) ? point : std::nullopt;
}

}
