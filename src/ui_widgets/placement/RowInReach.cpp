/*
 * Keeps a row of bubbles at a map object within the usable part of the screen. Every late frame
 * the row returns to its home position, is measured in pixels, and is moved by the difference to
 * the nearest allowed place. The row that was initialised last is remembered for all, so that
 * Covered can tell other widgets which area to leave free.
 */
#include "ui_widgets/placement/RowInReach.h"

#include "camera/GroundGeometry.h"
#include "camera/bubbles/BubbleClearance.h"
#include "camera/bubbles/BubbleGroup.h"
#include "engine/draw/Camera.h"
#include "engine/object/Fields.h"
#include "engine/scene/BoxCollider.h"
#include "engine/system/Screen.h"
#include "engine/ui/Canvas.h"
#include "services/ads/UIBannerSpace.h"
#include "ui_widgets/guide/UITutorialInterface.h"
#include "world/map/IMapObject.h"

FIELDS(RowInReach)

static const Vector2 Corners[] = {{-0.5f, -0.5f}, {-0.5f, 0.5f}, {0.5f, -0.5f}, {0.5f, 0.5f}};
static constexpr float Far = std::numeric_limits<float>::max();

void RowInReach::Init(IMapObject& object, Margins screenMargins) {
    newest = this;
    row = GetComponent<BubbleGroup>();
    BubbleClearance::Release(*row);
    mapObject = &object;
    margins = screenMargins;
}

// The area reaches from the top of the buttons down to the object's foot, if that is lower.
// Without a camera or a row that is still in use, it is empty.
Rect RowInReach::Covered() {
    const Camera* camera = GroundGeometry::GetCamera();
    if (!camera || !newest || !newest->mapObject || newest->row->IsRemoved() || newest->row->Count() == 0) return {};
    const Rect buttons = newest->RowOnScreen(*camera);
    return Rect::Between({buttons.x, std::min(buttons.y, newest->FootOnScreen(*camera))}, buttons.Max());
}

void RowInReach::OnLateFrame() {
    const Camera* camera = GroundGeometry::GetCamera();
    // A row that leaves loses one bubble after the other, and the rest would jump.
    if (!camera || !mapObject || row->IsRemoved() || row->Count() == 0) return;

    SceneObject& object = GetObject();
    // Measuring has to start from home; otherwise the last frame's shift would be taken for the
    // row's own place.
    object.SetLocalPosition({});
    const Rect room = Room(), home = RowOnScreen(*camera);
    Vector2 corner = home.Min();
    // A row that sticks out at the top goes below the object, with its upper edge at the object's
    // foot.
    if (home.Max().y > room.Max().y) corner.y = FootOnScreen(*camera) - home.height;
    // The lower limit is applied last and wins when the row does not fit: in a room from 100 to
    // 900, a row 1000 wide starts at 100 and runs out at the far side.
    corner = glm::max(glm::min(corner, room.Max() - home.Size()), room.Min());
    corner.y = UITutorialInterface::HeightClear(Rect::Between(corner, corner + home.Size()), room);
    if (corner != home.Min())
        object.SetPosition(
            camera->ScreenToWorld(camera->WorldToScreen(object.Position()) + Vector3(corner - home.Min(), 0)));
}

Rect RowInReach::Room() const {
    const float scale = Canvas::ScaleFactor();
    // The banner's height is taken off the top of the screen, before the margins.
    const Vector2 free = Vector2(Screen::Size()) - Vector2(0, UIBannerSpace::Covered());
    return Rect::Between(margins.Lower() * scale, free - margins.Upper() * scale);
}

Rect RowInReach::RowOnScreen(const Camera& camera) const {
    Vector2 low(Far), high(-Far);
    for (const Bubble* bubble : row->GetBubbles()) {
        const auto* box = bubble->GetComponent<BoxCollider>();
        for (Vector2 corner : Corners) {
            // A bubble without a collider counts as a single point, its origin.
            const Vector3 local = box ? box->center + box->size * Vector3(corner, 0) : Vector3();
            const Vector2 point(camera.WorldToScreen(bubble->GetObject().ToWorld(local)));
            low = glm::min(low, point);
            high = glm::max(high, point);
        }
    }
    return Rect::Between(low, high);
}

// Projects the four corners of the object's ground area, at the height of its position, and takes
// the lowest; which corner that is depends on the camera.
float RowInReach::FootOnScreen(const Camera& camera) const {
    const Vector3 centre = mapObject->GetSceneObject().Position(), size = mapObject->GetSize(true);
    float lowest = Far;
    for (Vector2 corner : Corners)
        lowest = std::min(lowest, camera.WorldToScreen(centre + size * Vector3(corner.x, 0, corner.y)).y);
    return lowest;
}
