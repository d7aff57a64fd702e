#include "windows/parts/GiveWayToMap.h"

#include "camera/GameCamera.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Input.h"
#include "state/player/Player.h"
#include "ui/windows/EntityWindowBase.h"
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
Routine GiveWayToMap::CloseOnceUntouched() {
    constexpr float rest = 1;
    const auto* own = GetComponent<WindowBase>();
    auto standsInWay = [&](const WindowBase* window) {
        return window && window != own && !window->Has(WindowSettings::Secondary);
    };
    for (float rested = 0; rested < rest; rested += Clock::Delta()) {
        co_await NextFrame();
        if (Input::PointerHeld() || std::ranges::any_of(WindowBase::Opened(), standsInWay)) rested = 0;
    }
    CloseWindow();
}

void GiveWayToMap::CloseWindow() {
    WindowBase& window = *GetComponent<WindowBase>();
    if (window.IsOpened() && !window.Has(WindowSettings::ManualCloseOnly | WindowSettings::Secondary)) window.Close();
}
