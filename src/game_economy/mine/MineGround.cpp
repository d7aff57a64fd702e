/*
 * Makes the ground, reveals it and keeps a way down through it. Regenerate builds a full window of
 * lines, descends if the floor already shows a hole, then has CheckPassable open what bars the
 * way. GenerateLine works in fixed steps: random kinds, spreading veins, room to pass, ores.
 * SetVisible floods from a cell through open tiles. These steps share Tiles, depth and
 * currentOreChance, and rows match line numbers only once depth has counted every row of Tiles.
 */
#include "engine/system/Log.h"
#include "game_economy/mine/EntityMine.h"

const EntityMine::SharedTile& EntityMine::Get(const Grid& rows, int x, int y) {
    static const SharedTile none;
    const bool isInside = y >= 0 && y < int(rows.size()) && x >= 0 && x < int(rows[y].size());
    return isInside ? rows[y][x] : none;
}

bool EntityMine::GotBlock(const TileList& tiles) {
    return std::ranges::any_of(tiles, [](const SharedTile& tile) { return tile && tile->IsBreakable(); });
}

bool EntityMine::GotHole(const TileList& line) const {
    return std::ranges::any_of(line, [](const SharedTile& tile) { return tile->IsVisible && tile->Transparent(); });
}

void EntityMine::Regenerate() {
    constexpr int mostTries = 100;
    auto canBegin = [](const SharedTile& tile) { return tile->IsDestructable(); };
    // Under a first line of bedrock nobody could ever begin.
    int tries = 0;
    do MakeGround();
    while (std::ranges::none_of(Tiles.front(), canBegin) && ++tries < mostTries);
    if (tries == mostTries) Log::Error("A mine has nothing but bedrock", this);
    if (GotHole()) NextLine();
    OpenWay(depth);
}

void EntityMine::MakeGround() {
    depth = 0;
    currentOreChance = Settings().OreChance;
    Ores.clear();
    Tiles.assign(Settings().GridHeight, {});
    for (size_t row = 0; row < Tiles.size(); ++row) Tiles[row] = GenerateLine(row ? &Tiles[row - 1] : nullptr);
    UpdateMasks(0);
    for (int x = Settings().GridWidth - 1; x >= 0; --x) SetVisible(x, 0);
}

// One call opens one block, and each of the new lines may be a wall.
void EntityMine::OpenWay(int newLines) {
    while (newLines-- > 0) CheckPassable();
}

void EntityMine::UpdateMasks(size_t firstRow) {
    for (const TileList& line : Tiles | std::views::drop(firstRow)) {
        for (const SharedTile& tile : line) {
            tile->UpdateTileMask();
            tile->UpdateShadowMask();
        }
    }
}

EntityMine::TileList EntityMine::GenerateLine(const TileList* previous) {
    TileList line(Settings().GridWidth);
    for (int x = int(line.size()) - 1; x >= 0; --x) {
        BlockType* kind = GetRandom(Settings().TileTypes);
        line[x] = std::make_shared<Tile>(*this, x, depth, kind ? *kind : *Settings().TileTypes.front());
    }

    const Lines lines = previous ? Lines{previous, &line} : Lines{&line};
    for (int y = 0; y < int(lines.size()); ++y)
        for (int x = 0; x < int(lines[y]->size()); ++x) Expand(lines, x, y);
    // Both lines, since a vein may have run up into the previous one and closed it. Ores come
    // after this, as the final block decides whether a tile can hold one.
    for (const TileList* each : lines) FixInpassibility(*each);
    PlaceOres(line);
    ++depth;
    return line;
}

// Veins grow over both lines, depth first.
void EntityMine::Expand(const Lines& lines, int x, int y) {
    const Tile& source = *(*lines[y])[x];
    if (source.Expand < 1) return;
    ExpandInternal(lines, source, x - 1, y);
    ExpandInternal(lines, source, x + 1, y);
    ExpandInternal(lines, source, x, y + 1);
    ExpandInternal(lines, source, x, y - 1);
}

void EntityMine::ExpandInternal(const Lines& lines, const Tile& source, int x, int y) {
    if (y < 0 || y >= int(lines.size()) || x < 0 || x >= int(lines[y]->size())) return;
    Tile& tile = *(*lines[y])[x];
    // One spread carries a single kind and stops at tiles of that kind, so it ends. Equal strength
    // overgrows a tile, a stronger one holds.
    if (*tile.Block == *source.Block || source.Expand < tile.Expand) return;

    tile.Block = source.Block;
    tile.HP = source.HP;
    if (tile.Ore && (tile.Block->Transparent || !tile.IsDestructable())) {
        tile.Ore = nullptr;
        MissOre();
    }
    // With strength 3 and a loss of 1 per step, the next tiles get 2, 1 and 0: the third takes the
    // block but passes nothing on.
    tile.Expand = std::max(0, source.Expand - source.Block->ExpandReduction.GetRandom());
    if (tile.Expand > 0) Expand(lines, x, y);
}

// A line without room to pass is filled from its first breakable block on. What was filled counts for what follows.
void EntityMine::FixInpassibility(const TileList& line) const {
    int inRow = 0;
    for (const SharedTile& tile : line) {
        inRow = tile->IsDestructable() ? inRow + 1 : 0;
        if (inRow >= PassRate) return;
    }
    // If only x = 2 of 7 can be broken, it fills 3 and 4, these fill on up to 6, and 0 and 1 stay.
    // That chain needs a first kind that can be broken. A line of nothing but bedrock is left as
    // it is.
    for (size_t x = 0; x < line.size(); ++x) {
        if (!line[x]->IsDestructable()) continue;
        for (size_t next = x + 1; next < std::min(x + PassRate, line.size()); ++next)
            line[next]->Block = Settings().TileTypes.front();
    }
}

void EntityMine::PlaceOres(const TileList& line) {
    for (const SharedTile& tile : line) {
        const float multiplier = tile->Block->OreChanceMultiplier;
        if (multiplier <= 0 || !tile->IsDestructable()) {
            // With an OreChance of 0.05, the first miss gives 0.95 * 0.95 = 0.9025, the second
            // 0.0975 * 0.95, about 0.093.
            MissOre();
        } else if (Random::Value() <= currentOreChance * multiplier) {
            // Only a successful roll resets the chance, even when there is no ore kind to give; a
            // failed one leaves it as it is.
            currentOreChance = Settings().OreChance;
            tile->Ore = GetRandom(Settings().OreTypes);
        }
    }
}

// The chance swings between high and low with each tile that can't hold an ore.
void EntityMine::MissOre() { currentOreChance = (1 - currentOreChance) * (1 - Settings().OreChance); }

void EntityMine::SetVisible(int x, int y) {
    TileList revealed;
    std::vector<Vector2Int> open{{x, y}};
    while (!open.empty()) {
        const Vector2Int cell = open.back();
        open.pop_back();
        const SharedTile& tile = Get(cell.x, cell.y);
        // The start counts even when it is in sight already, so a call for a tile that has since
        // become open still reveals what lies behind it. Later cells in sight are skipped, which
        // also ends the flood.
        if (!tile || (tile->IsVisible && !revealed.empty())) continue;
        tile->IsVisible = true;
        revealed.push_back(tile);
        if (!tile->Transparent()) continue;
        // The last is looked at first: left, right, below, above.
        for (Vector2Int way : {Dir4[0], Dir4[2], Dir4[1], Dir4[3]}) open.push_back(cell + way);
    }
    if (revealed.empty()) return;
    for (const SharedTile& tile : revealed | std::views::reverse) tile->UpdateShadowMaskkNeighbours();
    OnTileVisibilityChanged(revealed);
}

void EntityMine::CheckPassable() {
    // Row -1 holds no tile, so without a start in sight nothing is turned. Of equally deep ends
    // the first found is kept, counting from the right.
    Vector2Int lowest{0, -1};
    for (int x = Settings().GridWidth - 1; x >= 0; --x) {
        const SharedTile& start = Get(x, 0);
        if (!start->IsVisible || !start->IsDestructable()) continue;
        Vector2Int reached;
        if (FindWayDown(x, 0, reached)) return;
        if (reached.y > lowest.y) lowest = reached;
    }
    // The deepest cell reached is one that bars the way: from a passable one the search would have
    // gone a row deeper.
    const SharedTile& blocking = Get(lowest.x, lowest.y);
    if (!blocking) return;
    blocking->Block = Settings().TileTypes[1];
    blocking->HP = blocking->Block->HP;
    blocking->Expand = 0;
    blocking->UpdateTileMask();
    blocking->UpdateTileMaskNeighbours();
    OnTilesModified({blocking});  // it may be in sight
}

// Down wherever that is possible, and sideways along what can't be broken. In rounds: what a round finds is looked at
// in the next, the last first, and that order decides which of equally deep cells is the lowest.
bool EntityMine::FindWayDown(int x, int y, Vector2Int& lowest) const {
    lowest = {x, y};
    // From (3, 0) above bedrock at (3, 1), the search goes on at (2, 1) if (2, 0) and (2, 1) are
    // passable, then at (2, 2). Only passable sides are added, so it gets deeper at least every
    // second round and must end.
    std::vector<Vector2Int> round{{x, y + 1}}, next, closed{{x, y}};
    while (!round.empty()) {
        next.clear();
        for (Vector2Int cell : round | std::views::reverse) {
            closed.push_back(cell);
            if (cell.y >= Settings().GridHeight) return true;
            if (cell.y > lowest.y) lowest = cell;

            auto isPassable = [&](Vector2Int place) {
                const SharedTile& tile = Get(place.x, place.y);
                return tile && (tile->Transparent() || tile->IsDestructable());
            };
            if (isPassable(cell)) {
                next.push_back(cell + Dir4[2]);
                continue;
            }
            // Around it, not through its corner.
            for (Vector2Int side : {cell + Dir4[3], cell + Dir4[1]})
                if (isPassable(side) && isPassable(side + Dir4[0]) && !std::ranges::count(closed, side))
                    next.push_back(side);
        }
        std::swap(round, next);
    }
    return false;
}
