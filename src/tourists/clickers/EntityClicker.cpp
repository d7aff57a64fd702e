/*
 * Puts a saved entity on the map as something that can be tapped but not dragged. A tap goes to
 * OnTap, where the manager decides whether the click counts, and then to Collect, which pays the
 * entity's own drop and destroys it. If the view holds a TownUnit, that is sent to roam an
 * unlocked area.
 */
#include "tourists/clickers/EntityClicker.h"

#include "core/collections/ExList.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "presentation/effects/Effects.h"
#include "quests/orders/TaskDatabase.h"
#include "state/items/PlayerItems.h"
#include "tourists/clickers/ClickerManager.h"
#include "town/units/TownUnit.h"
#include "world/areas/AreaManager.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(EntityClicker, taskGenerator)

TaskData* EntityClicker::TaskGenerator() const { return TaskDatabase::Instance()[taskGenerator]; }

void EntityClicker::Init() {
    Base::Init();
    map = GetData<ComponentMapObjectData>();
    if (!map) return Log::Error("A collectable needs the map component", this);
    map->IsDynamic = true;
    map->SetDraggable(false);
    map->FocusOnTap = false;
    map->OnSelectFirst.Add<&EntityClicker::OnTap>(this);
}

void EntityClicker::OnViewEnable() {
    Base::OnViewEnable();
    animal = GetViewComponentInChildren<TownUnit>();
    const AreaManager* land = AreaManager::Instance();
    // Drawn anew each time the view is enabled, so the animal may change areas. Without an area it
    // gets no order to move.
    if (const Area* area = animal && land ? ExList::GetRandom(land->AreasUnlocked) : nullptr)
        animal->MoveAround(area->Center(), {area->Size.x, area->Size.z}, false);
}

bool EntityClicker::OnTap(bool isOwn) {
    ClickerManager* manager = ClickerManager::Instance();
    // The order matters: a tap that isn't the owner's is turned down before DoClick is asked.
    if (!isOwn || !manager || !manager->DoClick(*this)) return false;
    Collect();
    return true;
}

void EntityClicker::Collect() {
    constexpr uint8_t votePriority = 5;
    if (map) map->IsClickableSet(ViewGameObject(), false, votePriority);
    if (animal) {
        animal->Stop();
        animal->StopAllRoutines();
    }
    // Paid before Destroy, because PayDrop is handed the view's object.
    if (PlayerItems* items = PlayerItems::Get(GetPlayer()))
        ClickerManager::PayDrop(*items, GetDrop(), ViewGameObject());
    Effects::Play(Position());
    Destroy();
}

ItemList EntityClicker::GetDrop() const {
    TaskData* generator = TaskGenerator();
    if (const SharedOrder order = generator ? generator->Generate() : nullptr; order && !order->Tasks.empty())
        return {order->Tasks.begin(), order->Tasks.end()};
    // A missing generator, no order and an order without tasks all end here. The player still gets
    // 1 experience, and the log names the generator, or this entity if there is none.
    Log::Error(Format("Empty tasks generated for {0}", generator ? generator->Name() : Name()), this);
    return {Item(Item::ExperienceID(), 1)};
}
