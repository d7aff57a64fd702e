#pragma once

#include "game_economy/mine/ToolLogic.h"
#include "ui_widgets/tiles/DragItemPrefab.h"

class UIMine;
class UIMineTile;

// A tool of the mine's window. While it is dragged, what it would hit glows; where it is dropped, it strikes. One that
// the player lacks is offered for premium currency first.
class UIMineTool : public DragItemPrefab {
    OBJECT(UIMineTool, DragItemPrefab)
public:
    using DragItemPrefab::Init;
    void Init(Tool& tool);
    ToolLogic* TargetTool() const { return targetTool; }

    void UseTool(const UIMineTile& view);

    void BeginDrag(PointerEvent& event) override;
    void Drag(PointerEvent& event) override;
    void EndDrag(PointerEvent* event) override;

    void OnEnable() override;
    void OnDisable() override;

private:
    void OnItemsChanged(int id, double count, SceneObject* source);
    void ShowTargets(const UIMineTile* view);
    std::string_view WhyNot(const EntityMine::Tile& tile) const;
    void Strike(const EntityMine::SharedTile& tile);

    static inline Ref<UIMineTile> previousTile;  // the last one that the drag has shown

    Ref<UIMine> Owner;
    Ref<ToolLogic> targetTool;
};
