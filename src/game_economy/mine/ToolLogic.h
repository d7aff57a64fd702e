#pragma once

#include "game_economy/mine/EntityMine.h"

// What a tool does to the ground. Data names the class in the tool's "logic".
class ToolLogic : public Object {
    OBJECT(ToolLogic, Object)
public:
    using Tile = EntityMine::Tile;
    using SharedTile = EntityMine::SharedTile;
    using TileList = EntityMine::TileList;

    Ref<Tool> Settings;

    // Right before the hit, with the tile on which it was dropped and all that it hits, of whichever mine.
    static inline Event<ToolLogic&, const SharedTile&, const TileList&> OnToolUsed;

    bool CanBePlaced(const EntityMine& mine, int x, int y) const { return CanBePlaced(mine.Get(x, y).get()); }
    bool CanBePlaced(const Tile* tile) const;
    // Whether it would hit a block that can break.
    bool IsUseable(const Tile& tile) const;
    // Whether it did. The item is the caller's to take.
    bool Use(EntityMine& mine, int x, int y);
    bool Use(const Tile& tile);

    // All tiles, also open ones, in their order; empty where it can't be used.
    virtual TileList GetTargets(const EntityMine& mine, int x, int y) const = 0;

protected:
    bool Hits(PlacementType place) const { return HasAny(Settings->Placement, place); }
};

// The tile itself.
class ToolLogicSingle : public ToolLogic {
    OBJECT(ToolLogicSingle, ToolLogic)
public:
    TileList GetTargets(const EntityMine& mine, int x, int y) const override;
};

// To both sides, until a block withstands it.
class ToolLogicHorizontal : public ToolLogic {
    OBJECT(ToolLogicHorizontal, ToolLogic)
public:
    TileList GetTargets(const EntityMine& mine, int x, int y) const override;
};

// The tiles around.
class ToolLogicBox : public ToolLogic {
    OBJECT(ToolLogicBox, ToolLogic)
public:
    TileList GetTargets(const EntityMine& mine, int x, int y) const override;
};
