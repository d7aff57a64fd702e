#pragma once

#include "engine/object/Listening.h"
#include "engine/system/Random.h"
#include "entities/repair/EntityRepairable.h"
#include "game_economy/mine/EntityMineSettings.h"

// A mine that one digs into from above. Its ground is a window of GridHeight rows on an endless shaft: a line is made
// when the window moves down to it, and forgotten when it leaves at the top.
//
//     "behaviour": { "is": "EntityMine", "settings": { "TileTypes": [ … ], "OreTypes": [ … ], "Tools": [ … ] } },
//
// X is a column from the left, y a row from the top; a tile and an ore keep the number of their line, which never
// changes, in Y. Its view's animators get "IsEnabled" while the player holds a tool.
class EntityMine : public EntityRepairable {
    OBJECT(EntityMine, EntityRepairable)
public:
    class Tile;
    struct OreItem;
    // Shared values: an animation may still show one that has left the ground.
    using SharedTile = std::shared_ptr<Tile>;
    using SharedOre = std::shared_ptr<OreItem>;
    using TileList = std::vector<SharedTile>;
    using Grid = std::vector<TileList>;

    // So many breakable blocks side by side let one through a line.
    static constexpr int PassRate = 3;
    static constexpr Vector2Int Dir4[]{{0, -1}, {1, 0}, {0, 1}, {-1, 0}};
    static constexpr Vector2Int Dir8[]{{-1, 0}, {-1, -1}, {0, -1}, {1, -1}, {1, 0}, {1, 1}, {0, 1}, {-1, 1}};

    // Each change tells at once, in this order of a hit: tool, ores mined, tiles revealed, tiles modified, ores moved,
    // and for each line of a descent its ores gathered, tiles revealed, line added, ores moved. Last, a block that was
    // turned to open a way down is modified.
    Event<const TileList&, int> OnLineAdded;  // at the bottom; with the new Depth
    Event<const TileList&> OnTilesModified, OnTileVisibilityChanged;
    Event<const SharedTile&, const SharedOre&> OnOreMined;
    Event<const SharedOre&> OnOreGathered;
    Event<const SharedOre&, int> OnOreMoved;  // with the line from which it fell
    Event<ToolLogic&, const SharedTile&, const TileList&> OnToolUsed;

    Grid Tiles;                   // row by row
    std::vector<SharedOre> Ores;  // those that lie open, the deepest first

    const EntityMineSettings& Settings() const { return *settings; }
    // Of the lowest row that is seen.
    int Depth() const { return depth + Settings().FloorLevel - int(Tiles.size()); }
    float CurrentOreChance() const { return currentOreChance; }

    // None outside.
    const SharedTile& Get(int x, int y) const { return Get(Tiles, x, y); }
    static const SharedTile& Get(const Grid& rows, int x, int y);
    int Local2Global(int row) const { return row + depth - int(Tiles.size()); }
    int Global2Local(int line) const { return line + int(Tiles.size()) - depth; }

    static bool GotBlock(const TileList& tiles);
    // Whether one sees through it; without a line, through the lowest row that is seen.
    bool GotHole(const TileList& line) const;
    bool GotHole() const { return GotHole(Tiles[Settings().FloorLevel - 1]); }

    // New ground.
    void Regenerate();
    void Hit(int damage, const TileList& tiles);
    // Into the storages, with its experience. False when they are too full, and for one that is no longer there.
    bool GatherOre(const SharedOre& ore);
    // One line down, and on while the floor has a hole.
    void NextLine();
    void MoveOres();
    void SortOres();

    TileList GenerateLine(const TileList* previous);
    // With all that is connected to it through open tiles.
    void SetVisible(int x, int y);
    // Turns one block when nothing leads down; deeper ones follow at later calls.
    void CheckPassable();
    bool FindWayDown(int x, int y, Vector2Int& lowest) const;

    // By weight; none when no weight is reached.
    template <class Kind> static Kind* GetRandom(const std::vector<Owned<Kind>>& kinds) {
        float sum = 0, reached = 0;
        for (const Kind* kind : kinds) sum += kind->Weight;
        const float wanted = sum * Random::Value();
        for (Kind* kind : kinds)
            if ((reached += kind->Weight) >= wanted) return kind;
        return nullptr;
    }

    bool GotTools() const;
    void PlayAnimation(bool isEnabled);

    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;
    void OnLoaded() override;

protected:
    void Init() override;
    void OnViewEnable() override;
    void OnViewDisable() override;

private:
    void MakeGround();
    void OpenWay(int newLines);
    void Descend();
    void ClearLine(int line);
    void Drop(const OreItem& ore) const;
    void UpdateMasks(size_t firstRow);

    using Lines = std::vector<const TileList*>;
    void Expand(const Lines& lines, int x, int y);
    void ExpandInternal(const Lines& lines, const Tile& source, int x, int y);
    void FixInpassibility(const TileList& line) const;
    void PlaceOres(const TileList& line);
    void MissOre();

    JsonArray SaveTiles() const;
    JsonArray SaveOres() const;
    void LoadTiles(const JsonArray& saved);
    void LoadOres(const JsonArray& saved);

    void OnToolUsedProxy(ToolLogic& logic, const SharedTile& center, const TileList& targets);
    void PlayerOnRepaired();
    void ItemsChanged(int id, double count);

    Ref<EntityMineSettings> settings;
    int depth = 0;  // lines made so far
    float currentOreChance = 0;
    Listening heard{this};
};

// One cell of the ground.
class EntityMine::Tile {
public:
    Ref<EntityMine> Owner;
    int X = 0, Y = 0;
    Ref<BlockType> Block;
    Ref<OreType> Ore;  // hidden in it
    bool IsVisible = false;
    int HP = 0, Expand = 0;
    // A bit for each of Dir4: the neighbour there is joined to it.
    // A bit for each of Dir8: what lies there is not seen.
    int Mask = 0, ShadowMask = 0;

    Tile(EntityMine& owner, int x, int line, BlockType& block);

    int YLocal() const { return Owner ? Owner->Global2Local(Y) : -1; }
    int NodeInGridIndex() const { return Owner ? X + YLocal() * Owner->Settings().GridWidth : -1; }
    bool IsDestructable() const { return Block->IsDestructable(); }
    // Open: broken, or never a block.
    bool Transparent() const { return (IsDestructable() && HP <= 0) || Block->Transparent; }
    bool IsBreakable() const { return IsDestructable() && !Transparent(); }
    std::string ToString() const;

    bool CheckConnection(int x, int y) const;
    bool CheckConnection(const Tile* other) const;
    void UpdateTileMask();
    void UpdateTileMask(int direction);
    void UpdateTileMask(int direction, bool isConnected);
    void UpdateTileMaskNeighbours() const;

    bool CheckShadow(int x, int y) const;
    static bool CheckShadow(const Tile* other) { return !other || !other->IsVisible; }
    void UpdateShadowMask();
    void UpdateShadowMask(int direction);
    void UpdateShadowMask(int direction, bool isShadow);
    void UpdateShadowMaskkNeighbours() const;

private:
    Tile* Neighbour(Vector2Int direction) const;
};

// An ore that lies open.
struct EntityMine::OreItem {
    Ref<EntityMine> Owner;
    int X = 0, Y = 0;
    Ref<OreType> Ore;
    ItemList Container;

    int YLocal() const { return Owner ? Owner->Global2Local(Y) : -1; }
    std::string ToString() const;
};
