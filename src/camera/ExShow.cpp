/*
 * Runs a single show whose state is static: the overloads narrow a kind, a list or an entity down
 * to one scene object, and the longest one starts the show. It ends any earlier show, saves the
 * zoom, grants the permission, subscribes to the camera's events and only then starts the flight.
 * A tap with clicks enabled or the end of the following leads to ClickTarget, which undoes all
 * this under the same owner.
 */
#include "camera/ExShow.h"

#include "camera/GameCamera.h"
#include "core/ISizeDefine.h"
#include "engine/scene/BoxCollider.h"
#include "state/entities/PlayerEntities.h"
#include "ui/pointers/FloatingGUI.h"
#include "ui/windows/GUIManager.h"
#include "ui/windows/GUIVignette.h"

namespace {

constexpr float ZoomPerUnit = 0.7f * 0.05f;
// By then the tap that ended the show has done its own work.
constexpr float ZoomReturnDelay = 0.15f;

// The key must be the same when the arrow is shown and when it is hidden, so null is replaced
// before it is used.
const Object* OrCamera(const Object* owner) { return owner ? owner : GameCamera::Instance(); }

Vector3 ScaledSize(const IObjectGetter& entity) {
    auto* sized = dynamic_cast<const ISizeDefine*>(&entity);
    return {0, sized ? sized->Size().y : 0, 0};
}

void ZoomToFit(GameCamera& camera, const SceneObject& object) {
    const auto* box = object.GetComponent<BoxCollider>();
    if (!box) return camera.Zoom(GameCamera::ZoomLevel::Close);
    Vector3 size = box->WorldBounds().size;
    // A box of 4 by 6 on the ground gives 10 * 0.035 = 0.35, so larger objects get a higher zoom
    // value.
    camera.Zoom((size.x + size.z) * ZoomPerUnit);
}

}

void ExShow::ShowObject(const Object* owner, const EntityData* kind) {
    const PlayerEntities* owned = PlayerEntities::Current();
    if (!kind || !owned) return;
    auto entities = owned->GetEntities(kind);
    ShowObject(owner, GameCamera::Getters(entities.begin(), entities.end()));
}

void ExShow::ShowObject(const Object* owner, const GameCamera::Getters& entities) {
    if (entities.empty()) return;
    owner = OrCamera(owner);
    // An owner that already has an arrow gets the first entry, without a search for the nearest.
    if (FloatingGUI::DoesExists(owner)) return ShowObject(owner, entities.front().Get());

    IObjectGetter* nearest = GameCamera::FindNearest(entities);
    if (!nearest) return;
    // The arrow is set up here at the entity's own height. PointAt leaves an arrow alone that
    // already points at its object, so this offset isn't replaced by the one unit.
    FloatingGUI::ArrowShow(owner, nearest->GetGameObject(), ScaledSize(*nearest));
    ShowObject(owner, nearest);
}

void ExShow::ShowObject(const Object* owner, const GameCamera::Objects& objects) {
    ShowObject(owner, GameCamera::FindNearest(objects));
}

void ExShow::ShowObject(const Object* owner, IObjectGetter* entity) {
    if (entity) ShowObject(owner, entity->GetGameObject());
}

void ExShow::ShowObject(const Object* owner, SceneObject* object, bool showVignette, Vector3 offset,
                        bool needGetBackZoom) {
    GameCamera* camera = GameCamera::Instance();
    if (!object || !camera) return;
    // Must come before showOwner changes, because it clears the arrow and the permission of the
    // previous owner.
    ClickTarget();

    showOwner = OrCamera(owner);
    GUIManager::CloseAllWindows(true);
    PointAt(*object, offset);
    active = true;
    // Read before ZoomToFit sets a new target. Without it the value stays empty, since each end of
    // a show empties it, and the zoom isn't put back.
    if (needGetBackZoom) zoomBeforeShow = camera->ZoomTarget();
    GameCamera::Allow(showOwner, GameCamera::Restrictions::None, *object);
    GameCamera::OnClick.AddOnce<&OnPressAnywhere>();
    GameCamera::OnStopFollow.AddOnce<&ClickTarget>();

    camera->Follow(object);
    // Comes after Follow, whose flight interrupts the opening zoom by setting a target of its own,
    // which would replace this one.
    ZoomToFit(*camera, *object);
    if (showVignette) GUIVignette::Show();
}

void ExShow::PointAt(SceneObject& object, Vector3 offset) {
    if (FloatingGUI::GetTarget(showOwner) != &object) {
        if (offset == Vector3()) offset = AxisUp;
        if (auto* entity = object.GetComponent<IObjectGetter>()) FloatingGUI::ArrowShow(showOwner, entity, offset);
        else FloatingGUI::ArrowShow(showOwner, &object, offset);
    }
    FloatingGUI::SetVisible(showOwner, true);
}

// While clicks are restricted, a press hides the arrow but doesn't end the show.
void ExShow::OnPressAnywhere(bool clicksEnabled) {
    FloatingGUI::SetVisible(showOwner, false);
    if (clicksEnabled) ClickTarget();
}

void ExShow::ClickTarget() {
    // Clearing the flag first makes further calls harmless, such as the one from OnStopFollow
    // after a tap has ended the show.
    if (!std::exchange(active, false)) return;
    GameCamera::OnStopFollow.Remove<&ClickTarget>();
    GameCamera::OnClick.Remove<&OnPressAnywhere>();
    GameCamera::Disallow(showOwner);
    const auto zoom = std::exchange(zoomBeforeShow, {});
    if (GameCamera* camera = GameCamera::Instance(); camera && zoom) camera->ZoomLater(*zoom, ZoomReturnDelay);
    GUIVignette::Hide();
    FloatingGUI::Hide(showOwner);
    FloatingGUI::SetVisible(showOwner, false);
}
