#include "windows/parts/GiveWayToMap.h"

#include "camera/GameCamera.h"
#include "economy/production/ItemCraftData.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Input.h"
#include "state/items/PlayerItems.h"
#include "state/player/Player.h"
#include "ui/windows/EntityWindowBase.h"
#include "ui_widgets/tiles/DragItemPrefab.h"
#include "world/map/Map.h"

FIELDS(GiveWayToMap, staysWhileScrolling)

void GiveWayToMap::OnWake() {
    GameCamera::OnScrollBegin.Add<&GiveWayToMap::OnScrollBegin>(this);
    Map::OnDragStart.Add<&GiveWayToMap::CloseWindow>(this);
    Map::OnBeforeClick.Add<&GiveWayToMap::OnMapClick>(this);
    if (staysWhileScrolling || GetComponent<EntityWindowBase>())
        Player::OnLevelUpAnimation.Add<&GiveWayToMap::OnLevelUp>(this);
}

// A drag that can't move the map needs no room either.
void GiveWayToMap::OnScrollBegin() {
    if (!staysWhileScrolling && !GameCamera::IsRestricted(GameCamera::Restrictions::Move)) CloseWindow();
}

void GiveWayToMap::OnMapClick(SceneObject*, bool clicksAllowed) {
    if (clicksAllowed) CloseWindow();
}

// While another window is open beside it, like the guide's, the celebration would wait all the same.
Routine GiveWayToMap::Untouched(float seconds) const {
    const auto* own = GetComponent<WindowBase>();
    auto standsInWay = [&](const WindowBase* window) {
        return window && window != own && !window->Has(WindowSettings::Secondary);
    };
    for (float rested = 0; rested < seconds; rested += Clock::Delta()) {
        co_await NextFrame();
        if (Input::PointerHeld() || std::ranges::any_of(WindowBase::Opened(), standsInWay)) rested = 0;
    }
}

// While the basket waits for the rest of a sweep he may only be aiming, and the sheet closes by itself after that.
bool GiveWayToMap::HasSomethingToDrag() const {
    return std::ranges::any_of(GetObject().GetComponentsBelow<DragItemPrefab>(), [](const DragItemPrefab* tile) {
        const ItemCraftData* recipe = tile->Recipe();
        return tile->Active() && (!recipe || PlayerItems::Current()->CanRemoveItems(recipe->Components));
    });
}

Routine GiveWayToMap::CloseOnceUntouched() {
    constexpr float rest = 2, rethink = 8;
    co_await Untouched(rest);
    if (HasSomethingToDrag()) co_await Untouched(rethink);
    CloseWindow();
}

void GiveWayToMap::CloseWindow() {
    WindowBase& window = *GetComponent<WindowBase>();
    if (window.IsOpened() && !window.Has(WindowSettings::ManualCloseOnly | WindowSettings::Secondary)) window.Close();
}
