#pragma once

#include "engine/draw/Renderer.h"
#include "engine/ui/CanvasContents.h"

namespace Engine {

// Draws the widgets at and below its object, parents before children. Touches need a GraphicRaycaster at or above it.
//
// A canvas without one above it fills the screen, with its origin in the middle, and sets up its camera: the one it
// names, or else the one tagged "GUICamera", which it makes when there is none. With "world" it keeps its own frame,
// place and scale instead, and the main camera shows it. A nested one can hide its tree, or give it another order.
class Canvas : public Renderer {
    OBJECT(Canvas, Renderer)
public:
    static constexpr std::string_view CameraTag = "GUICamera";
    static constexpr float ShortSide = 900, UnitsPerWorldUnit = 90;

    Canvas() { SetSortingLayer(SortingLayer::UI); }
    // Those that are running.
    static const std::vector<Canvas*>& All();
    // Screen pixels for a unit of the interface.
    static float ScaleFactor();

    Canvas* Parent() const;
    Camera* GetCamera() const;
    // Whether a nested one goes by its own sorting layer and order, and not by its place in the tree.
    bool OverridesSorting() const { return overrideSorting; }
    void SetOverrideSorting(bool value);
    // False while it or one above is switched off, and when the one above draws for it.
    bool DrawsItself() const;

    // As they are now.
    const CanvasContents& Contents();
    // Widgets came, went or changed their order at or below the object.
    static void MarkTreeChanged(const SceneObject& object);
    // The frame's turn, after the layout.
    static void UpdateAll();

    void Draw(Batch& batch, const Camera& viewer) override;
    bool IsSeenBy(const Camera& viewer) const override { return GetCamera() == &viewer; }

    void OnLoaded() override;
    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override { MarkTreeChanged(GetObject()); }
    void OnParentChanged() override;

private:
    void FitScreen();
    void GatherIfStale();

    Ref<Camera> camera;
    bool world = false, overrideSorting = false;

    CanvasContents contents;
    bool stale = true;
    uint64_t stamp = 0;
};

}
