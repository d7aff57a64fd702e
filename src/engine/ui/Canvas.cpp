/*
 * Keeps the list of running canvases, fits the outermost ones to the screen and draws their
 * widgets. A change in the tree only marks canvases as stale; their contents are gathered anew at
 * the next UpdateAll or Contents. Changes of look alone don't gather: UpdateAll notices them by a
 * stamp that differs from the last one.
 */
#include "engine/ui/Canvas.h"

#include "engine/draw/Batch.h"
#include "engine/draw/Camera.h"
#include "engine/object/Fields.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Screen.h"
#include "engine/ui/Graphic.h"

namespace Engine {

FIELDS(Canvas, camera, world, overrideSorting)

static constexpr float cameraDistance = 100, cameraDepth = 10;
static std::vector<Canvas*> canvases;

static Camera& InterfaceCamera() {
    // Looked up by its tag first, so canvases share one camera, which also outlasts a change of
    // scene.
    if (Camera* camera = Camera::WithTag(Canvas::CameraTag)) return *camera;
    SceneObject& object = SceneObject::Create(Canvas::CameraTag);
    object.SetTag(Canvas::CameraTag);
    Scenes::KeepAcrossScenes(object);
    Camera& camera = object.AddComponent<Camera>();
    camera.depth = cameraDepth;
    camera.layers = {Layer::UI};
    return camera;
}

const std::vector<Canvas*>& Canvas::All() { return canvases; }
// The shorter side counts as 900 units: a screen of 1080 by 1920 gives 1.2.
float Canvas::ScaleFactor() { return float(std::min(Screen::Size().x, Screen::Size().y)) / ShortSide; }

Canvas* Canvas::Parent() const {
    SceneObject* parent = GetObject().Parent();
    return parent ? parent->GetComponentAbove<Canvas>() : nullptr;
}

// A nested canvas goes by the outermost one, whatever camera it names itself. Only a world canvas
// without a camera falls back to the main one.
Camera* Canvas::GetCamera() const {
    if (Canvas* parent = Parent()) return parent->GetCamera();
    return camera || !world ? camera.Get() : Camera::Main();
}

void Canvas::SetOverrideSorting(bool value) {
    if (std::exchange(overrideSorting, value) != value) MarkTreeChanged(GetObject());
}

bool Canvas::DrawsItself() const {
    for (const Canvas* canvas = this; canvas; canvas = canvas->Parent())
        if (!canvas->IsActiveAndEnabled()) return false;
    return overrideSorting || !Parent();
}

// For 1080 by 1920 pixels the frame becomes 900 by 1600 units. The camera's half height is then
// 1600 / 90 / 2, about 8.89 world units, which just holds that frame at a scale of 1/90.
void Canvas::FitScreen() {
    if (world || Parent()) return;
    SceneObject& object = GetObject();
    Vector2 size = Vector2(Screen::Size()) / ScaleFactor();
    object.SetLocalScale(Vector3(1 / UnitsPerWorldUnit));
    if (!camera) camera = &InterfaceCamera();
    camera->orthographicSize = size.y / UnitsPerWorldUnit / 2;
    camera->GetObject().SetRotation(object.Rotation());
    camera->GetObject().SetPosition(object.Position() - object.Forward() * cameraDistance);
    Frame::Of(object).SetSize(size);
    MarkChanged();
}

// Goes both ways: canvases above the object may list its widgets, and those below it may change
// their outer envelopes or whether they draw themselves.
void Canvas::MarkTreeChanged(const SceneObject& object) {
    for (Canvas* canvas : canvases)
        canvas->stale = canvas->stale || object.IsChildOf(canvas->GetObject()) || canvas->GetObject().IsChildOf(object);
}

void Canvas::GatherIfStale() {
    if (!std::exchange(stale, false)) return;
    if (DrawsItself()) contents.Gather(GetObject());
    else contents = {};
    MarkChanged();
}

const CanvasContents& Canvas::Contents() {
    GatherIfStale();
    contents.UpdateAppearances();
    return contents;
}

void Canvas::UpdateAll() {
    for (Canvas* canvas : canvases) {
        canvas->GatherIfStale();
        if (uint64_t now = canvas->contents.Stamp(); std::exchange(canvas->stamp, now) != now) canvas->MarkChanged();
    }
}

// A long list costs only what is seen of it.
static bool IsClippedAway(Graphic& graphic, const Rect& clip, const Camera& viewer) {
    if (!viewer.orthographic) return false;
    Bounds bounds = graphic.LocalBounds().Transformed(graphic.GetObject().LocalToWorld());
    Vector2 center = viewer.WorldToScreen(bounds.center);
    // Half the diagonal in pixels, as the radius around the center, so it holds for a rotated
    // graphic too. A height of 1920 pixels and a half height of 8.89 make 108 pixels for a world
    // unit.
    float reach = glm::length(bounds.Extents()) * float(viewer.PixelSize().y) / (2 * viewer.orthographicSize);
    return !clip.Overlaps(Rect::Between(center - reach, center + reach));
}

void Canvas::Draw(Batch& batch, const Camera& viewer) {
    for (const CanvasContents::Entry& entry : Contents().Entries()) {
        auto* graphic = entry.isGraphic ? static_cast<Graphic*>(entry.widget.Get()) : nullptr;
        const Appearance& appearance = contents.AppearanceOf(entry);
        if (!graphic || appearance.alpha <= 0) continue;
        if (appearance.clip && IsClippedAway(*graphic, *appearance.clip, viewer)) continue;
        // Set for unclipped graphics too, or they would keep the clip of the one before.
        batch.SetClip(appearance.clip);
        graphic->Draw(batch, appearance);
    }
}

void Canvas::OnLoaded() {
    Renderer::OnLoaded();
    Frame::Of(GetObject());
}

// Also one that is switched off has its size: windows measure themselves before the first is drawn.
void Canvas::OnWake() {
    Frame::Of(GetObject());
    // Nested canvases subscribe as well, though FitScreen returns at once for them: they may lose
    // their parent later.
    if (!world) Screen::OnResized.Add<&Canvas::FitScreen>(this);
    FitScreen();
}

void Canvas::OnEnable() {
    Renderer::OnEnable();
    canvases.push_back(this);
    MarkTreeChanged(GetObject());
}

void Canvas::OnDisable() {
    Renderer::OnDisable();
    // Comes before the removal, since marking reaches only canvases in the list.
    MarkTreeChanged(GetObject());
    std::erase(canvases, this);
}

void Canvas::OnParentChanged() {
    Renderer::OnParentChanged();
    FitScreen();
    MarkTreeChanged(GetObject());
}

}
