#pragma once

#include "game_economy/mine/EntityMine.h"
#include "game_economy/mine/ToolLogic.h"
#include "support/MapObjectTest.h"

// The village's mine on a plain map. Ground is written as lines from the top: a block is the first letter of its kind
// (earth, clay, stone, bedrock), and a point is open.
class MineTest : public MapObjectTest {
protected:
    using Lines = std::vector<std::string>;

    EntityMine& StartWithMine() {
        StartOnMap();
        return Create<EntityMine>("mine");
    }
    static EntityMine& Mine() { return Find<EntityMine>("mine"); }
    static Tool& ToolOf(const EntityMine& mine, std::string_view name) {
        return **std::ranges::find(mine.Settings().Tools, name, [](const Tool* tool) { return tool->Name; });
    }

    // Whole blocks without ores, all of them seen. Further lines are bedrock.
    static void Ground(EntityMine& mine, const Lines& lines) {
        mine.Ores.clear();
        for (size_t y = 0; y < mine.Tiles.size(); ++y) {
            for (const EntityMine::SharedTile& tile : mine.Tiles[y]) {
                const char letter = y >= lines.size() ? 'b' : lines[y].at(tile->X) == '.' ? 'h' : lines[y][tile->X];
                tile->Block = *std::ranges::find(mine.Settings().TileTypes, letter,
                                                 [](BlockType* kind) { return kind->Name[0]; });
                tile->HP = tile->Block->HP;
                tile->Ore = nullptr;
                tile->Expand = 0;
                tile->IsVisible = true;
            }
        }
    }
    static Lines Drawn(const EntityMine& mine) {
        Lines lines;
        for (const auto& row : mine.Tiles) {
            std::string& line = lines.emplace_back();
            for (const auto& tile : row) line += tile->Transparent() ? '.' : tile->Block->Name[0];
        }
        return lines;
    }
};
