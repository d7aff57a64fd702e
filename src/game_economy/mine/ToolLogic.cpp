/*
 * Chooses the tiles that a tool strikes and hands them to the mine together with the tool's
 * damage. Each kind of tool has its own GetTargets, and both IsUseable and Use rely on it, so what
 * is promised and what is hit follow the same rule. Settings must be set first, as placement and
 * damage are read from it unchecked.
 */
#include "game_economy/mine/ToolLogic.h"

#include "engine/object/Fields.h"

FIELDS(ToolLogic)
FIELDS(ToolLogicSingle)
FIELDS(ToolLogicHorizontal)
FIELDS(ToolLogicBox)

bool ToolLogic::CanBePlaced(const Tile* tile) const {
    // An open tile asks for a tool that goes into empty space, a solid one for a tool that goes
    // onto blocks.
    if (!tile || !Hits(tile->Transparent() ? PlacementType::AtEmptySpace : PlacementType::AtBlocks)) return false;
    return tile->Transparent() || tile->IsDestructable();
}

bool ToolLogic::IsUseable(const Tile& tile) const {
    return tile.Owner && EntityMine::GotBlock(GetTargets(*tile.Owner, tile.X, tile.YLocal()));
}

bool ToolLogic::Use(EntityMine& mine, int x, int y) {
    const TileList targets = GetTargets(mine, x, y);
    if (!EntityMine::GotBlock(targets)) return false;
    const SharedTile center = mine.Get(x, y);
    // Listeners hear of the use before the damage is dealt.
    OnToolUsed(*this, center, targets);
    mine.Hit(Settings->Damage, targets);
    return true;
}

bool ToolLogic::Use(const Tile& tile) { return tile.Owner && Use(*tile.Owner, tile.X, tile.YLocal()); }

ToolLogic::TileList ToolLogicSingle::GetTargets(const EntityMine& mine, int x, int y) const {
    const SharedTile& tile = mine.Get(x, y);
    return tile ? TileList{tile} : TileList();
}

ToolLogic::TileList ToolLogicHorizontal::GetTargets(const EntityMine& mine, int x, int y) const {
    TileList targets;
    if (const SharedTile& center = mine.Get(x, y); center && Hits(PlacementType::AtBlocks)) targets.push_back(center);
    for (int step : {1, -1}) {
        // With a damage of 2 and blocks of 2, 1, 3 and 1 HP to one side, the first three are
        // targets: 3 - 2 leaves 1, so the walk ends there, with the strong block included.
        for (int column = x + step;; column += step) {
            const SharedTile& tile = mine.Get(column, y);
            if (!tile || !tile->IsDestructable()) break;
            targets.push_back(tile);
            // A hole may have kept the strength of the block that it replaced.
            if (!tile->Transparent() && tile->HP - Settings->Damage > 0) break;
        }
    }
    return targets;
}

ToolLogic::TileList ToolLogicBox::GetTargets(const EntityMine& mine, int x, int y) const {
    TileList targets;
    for (int row = y - 1; row <= y + 1; ++row) {
        for (int column = x - 1; column <= x + 1; ++column) {
            const bool isCenter = column == x && row == y;
            const SharedTile& tile = mine.Get(column, row);
            if (tile && (!isCenter || Hits(PlacementType::AtBlocks))) targets.push_back(tile);
        }
    }
    return targets;
}
