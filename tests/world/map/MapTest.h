#pragma once

#include "support/PlayerTest.h"
#include "support/WorldTouches.h"
#include "world/map/IMapObjectDraggable.h"
#include "world/map/Map.h"

// A box on the map, which wants its cells for itself, and answers the map as a building does.
class Crate : public Component, public IMapObjectDraggable, public INodeChecker {
    OBJECT(Crate, Component)
public:
    SceneObject& GetSceneObject() const override { return GetObject(); }
    Vector3 Position() const { return GetObject().Position(); }
    Vector3 GetSize(bool applyFlip) const override {
        return applyFlip && flipped ? Vector3(size.z, size.y, size.x) : size;
    }
    bool UnclickableByNode() const override { return unclickableByNode; }
    bool IsFlipped() const override { return flipped; }
    void SetFlipped(bool value, bool applyToMap) override;
    bool IsFlipable() const override { return true; }
    bool IsClickable() const override { return clickable; }
    bool IsDynamic() const override { return dynamic; }
    void OnTap() override { ++taps; }
    void OnTapCharged() override { Map::Instance()->StartDrag(this); }

    std::span<const Ref<INodeChecker>> GetNodeCheckers() const override { return {&checker, 1}; }
    bool IsAvailable(IMapObject& object, Node& node) const override { return node.IsFree(&object); }
    bool Draggable() const override { return draggable; }
    void OnDragStart() override { ++lifts; }
    void OnDragEnd() override { ++drops; }

    Vector3 size;
    bool clickable = true, draggable = true, dynamic = false, unclickableByNode = false, flipped = false;
    int taps = 0, lifts = 0, drops = 0;

private:
    Ref<INodeChecker> checker = this;
};

// The game's camera over a map of 50 × 50 cells around the origin.
class MapTest : public PlayerTest {
protected:
    // Members of the map as data writes them.
    Map& StartMap(std::string_view members = "");
    static Map& TheMap() { return *Map::Instance(); }
    static Crate& Put(Vector3 position, Vector3 size = {1, 0, 1});
    static std::vector<Vector2Int> CellsOf(const Crate& crate, int priority = 0);
};
