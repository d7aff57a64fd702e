/*
 * The steps of a player are turned into presses, slides and releases, with frames run in between
 * so that the game can react. Larger actions are built from smaller ones: TapOn scrolls to a
 * building and taps it, Sweep drags a tile over one or more entities, and Tidy closes what has
 * opened. State is read directly from the player, the items and the entities, but these actions
 * change it by touch. What can't be found or reached after a number of tries ends in an exception,
 * which fails the test.
 */
#include "play/PlayTest.h"

#include "app/GameScript.h"
#include "app/NamedThings.h"
#include "app/NewFarm.h"
#include "app/Startup.h"
#include "core/CoreServices.h"
#include "engine/object/Task.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Clock.h"
#include "engine/system/Input.h"
#include "engine/system/Preferences.h"
#include "engine/system/Screen.h"
#include "engine/ui/Button.h"
#include "entities/construction/EntityBuilder.h"
#include "entities/producers/EntityFarm.h"
#include "entities/producers/EntityYard.h"
#include "state/entities/EntityDatabase.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemDatabase.h"
#include "support/TestInterface.h"
#include "support/WorldTouches.h"
#include "windows/recipes/UIFeedBase.h"
#include "windows/shop/ShopWindow.h"

using WorldTouches::ScreenPoint;

namespace {

constexpr double Glance = 0.6;  // a player's pause between two touches
constexpr int Patience = 16;    // tries

// It turns a null pointer into an exception that names the thing, so callers can use the result
// without a check.
template <class T> T& Required(T* found, std::string_view what) {
    if (!found) throw std::runtime_error(Format("The player can't find {0}", what));
    return *found;
}

PlayerEntities& Entities() { return *PlayerEntities::Active(); }
ItemData& ItemNamed(std::string_view name) { return Required(ItemDatabase::Instance()[name], name); }
Vector2 OnScreen(float x, float y) { return Vector2(Screen::Size()) * Vector2(x, y); }

// The finger rests at the end, so that nothing glides on.
void Slide(Vector2 to) {
    constexpr int moving = 12, resting = 8;
    const Vector2 from = Input::PointerPosition();
    for (int frame = 1; frame <= moving + resting; ++frame) {
        // The finger is halfway at frame 6 and arrives at frame 12. The clamp then holds it there
        // for the remaining 8 frames.
        Input::Move(Lerp(from, to, Clamp01(float(frame) / moving)));
        FrameLoop::Run(1.0 / 60);
    }
}

void Stroke(Vector2 from, Vector2 to) {
    Input::Press(from);
    // Without this frame the game could first see the finger when it has already left its starting
    // point.
    FrameLoop::Run(1.0 / 60);
    Slide(to);
    WorldTouches::Release();
}

}

void PlayTest::Launch() {
    StartEngine();
    Scenes::Load(Startup::FirstScene);
    Startup::AfterFirstScene();
    AwaitVillage();
}

void PlayTest::Launch(int level) {
    StartEngine();
    // The farm has to be begun before Launch() loads the first scene, as that is where the village
    // comes from.
    NewFarm::BeginAt(level);
    Launch();
}

void PlayTest::Play(std::string_view touches) {
    for (TouchScript script = GameScript::Read(touches); !script.IsOver(); Frames()) script.Play();
}

void PlayTest::LeaveFor(double seconds) {
    // The game quits while its scenes still exist, and the tasks end before anything new starts.
    // The clock is moved between the two runs, so the new one finds the time already passed.
    // Negative seconds set the clock back.
    FrameLoop::Quit();
    Scenes::UnloadAll();
    TaskLoop::EndAll();
    Preferences::Reload();
    Clock::Skip(seconds);
    CoreServices::Start();
    Scenes::Load(Startup::FirstScene);
    AwaitVillage();
}

void PlayTest::AwaitVillage() {
    // The player is checked for null before he is asked anything, and the entities are asked last.
    if (!RunUntil([] { return Player::Current() && Player::Current()->Loaded() && !Entities().IsLoading(); }))
        throw std::runtime_error("The village does not appear");
    RunFor(2);
}

int PlayTest::Level() { return Player::Current()->Level(); }
// An unknown name throws, so a typing error can't pass for a count of 0.
double PlayTest::Count(std::string_view item) { return PlayerItems::Current()->ItemCount(ItemNamed(item).id); }
EntityData& PlayTest::Kind(std::string_view name) { return Required(EntityDatabase::Instance()[name], name); }

PlayTest::Producers PlayTest::All(std::string_view kind) {
    Producers all;
    for (auto* producer : Entities().GetEntities<EntityProducer>(&Kind(kind))) all.push_back(producer);
    return all;
}

EntityYard& PlayTest::Yard(std::string_view kind) {
    // A construction site is found under this kind as well, but the cast makes it null and
    // Required then throws.
    return Required(dynamic_cast<EntityYard*>(Entities().GetEntity(&Kind(kind))), kind);
}

void PlayTest::Harvest() {
    std::vector<const EntityBase*> ripe;
    for (EntityProducer* field : All("field"))
        if (field->IsReady()) ripe.push_back(field);
    // With nothing ripe there is no touch at all. Otherwise a tap on the first field brings up the
    // basket, and one sweep covers them all.
    if (ripe.empty()) return;
    TapOn(*ripe.front());
    Sweep("", ripe);
}

void PlayTest::Sow(std::string_view seed, const Producers& fields) {
    TapOn(*fields.at(0));
    Sweep(seed, {fields.begin(), fields.end()});
}

void PlayTest::Make(EntityProducer& building, std::string_view product) {
    TapOn(building);
    Sweep(product, {&building});
}

void PlayTest::Collect(EntityProducer& building) {
    TapOn(building);
    // This is asked after the tap. If the building is no longer ready, there is nothing to sweep.
    if (building.IsReady()) Sweep("", {&building});
    Tidy();
}

void PlayTest::Serve(EntityYard& yard, std::string_view product) {
    TapOn(yard);
    std::vector<const EntityBase*> animals;
    // The way leads over the animals and not over the yard, so a yard without animals makes Sweep
    // throw.
    for (const EntityAnimal* animal : yard.Units()) animals.push_back(animal);
    Sweep(product, animals);
}

// With a product's tile, or with the basket for none.
void PlayTest::Sweep(std::string_view product, const std::vector<const EntityBase*>& way) {
    SceneObject* tile = UIFeedBase::GetItemObject(product.empty() ? nullptr : &ItemNamed(product), false);
    // The message is put together even when the tile is found, so the way must hold at least one
    // entity.
    Input::Press(CenterOf(Required(tile, Format("the tile \"{0}\" for {1}", product, way.at(0)->Name()))));
    Frames();
    // The finger stays down from one entity to the next and rests at each. It aims slightly above
    // the ground point.
    for (const EntityBase* entity : way) Slide(ScreenPoint(entity->Position() + Vector3(0, 0.2f, 0)));
    WorldTouches::Release();
    Tidy();
}

void PlayTest::Buy(std::string_view kind, Vector3 place) {
    // The map is scrolled before the shop opens. The place must be on screen for the drag to end
    // there, and ScrollTo would close the shop if it came later.
    ScrollTo(place);
    TapWidget("MainDisplay/shop");
    RunFor(Glance);
    ShopWindow& shop = *ShopWindow::Instance();
    // value() throws if the shop has no path to this kind.
    TapWidget(shop.GetCategoryObject(shop.GetItemPath(&Kind(kind)).value())->GetObject());
    RunFor(Glance);
    Stroke(CenterOf(ShopRow(Kind(kind))), ScreenPoint(place));
    Tidy();
}

SceneObject& PlayTest::ShopRow(EntityData& kind) {
    const Vector2 middle = CenterOf("Shop/rows"), step(0, 200);
    for (int tries = 0; tries < Patience; ++tries) {
        // The rows are asked for again at each try, since the list has been dragged in the
        // meantime.
        const auto& rows = ShopWindow::Instance()->AllItems();
        auto row = std::ranges::find(rows, &kind, &ShopItem::Entity);
        // A row can be in the list and still lie outside the visible part. It counts once its
        // centre is inside, because that is where the drag starts.
        if (row != rows.end() && Frame::Of(WidgetAt("Shop/rows")).ScreenRect().Contains(CenterOf((*row)->GetObject())))
            return (*row)->GetObject();
        Stroke(middle, middle + step);
    }
    throw std::runtime_error(Format("The shop doesn't show {0}", kind.Name()));
}

void PlayTest::Unwrap(std::string_view kind) {
    // The Ref becomes empty when the site is gone, and the wait below relies on that.
    Ref<EntityBuilder> site = Entities().GetEntity<EntityBuilder>(
        [&](const EntityBuilder& each) { return each.Entity() == &Kind(kind) && each.IsComplete(); });
    TapOn(Required(site.Get(), Format("a finished {0}", kind)));
    if (!RunUntil([&] { return !site; })) throw std::runtime_error(Format("The {0} stays wrapped", kind));
    Tidy();
}

void PlayTest::Tidy() {
    for (int tries = 0; tries < Patience; ++tries) {
        // The pause comes before the check, so a window that opens shortly after the last touch is
        // closed too.
        RunFor(Glance);
        if (TestInterface::OpenWindows().empty()) return;
        // The level's reward and the guide have no close button to rely on here, so they are
        // handled before the general case, which closes the window opened last.
        if (FindWidget("LevelUp")) RunFor(2), TapWidget("LevelUp/take");
        else if (FindWidget("Guide/line")) TestInterface::TapBackground();
        else TapWidget(WindowBase::Opened().back()->GetObject().Name() + "/close");
    }
    throw std::runtime_error(Format("{0} doesn't close", TestInterface::OpenWindows().at(0)));
}

void PlayTest::ScrollTo(Vector3 point) {
    // A stroke covers at most 0.3 of the screen each way. On a width of 1000 a point 650 away
    // takes two strokes of 300, if the map follows the finger, and the 50 left are near enough.
    const Vector2 middle = OnScreen(0.5f, 0.55f), reach = OnScreen(0.3f, 0.3f);
    for (int tries = 0; tries < Patience; ++tries) {
        // An open window would take the stroke in place of the map.
        Tidy();
        const Vector2 way = middle - ScreenPoint(point);
        if (glm::length(way) < 100) return;
        Stroke(middle, middle + glm::clamp(way, -reach, reach));
    }
    throw std::runtime_error("The map doesn't scroll there");
}

void PlayTest::TapOn(const EntityBase& entity) {
    ScrollTo(entity.Position());
    // The result isn't used: if someone stands in front for too long, the tap is made all the
    // same.
    RunUntil([&] { return !NamedThings::IsBehindPasserBy(entity, WorldTouches::ScreenPoint(entity.Position())); });
    WorldTouches::Tap(entity.Position());
    RunFor(1);
}
