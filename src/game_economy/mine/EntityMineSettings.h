#pragma once

#include "core/collections/IntPair.h"
#include "core/data/TypeSerialized.h"
#include "state/items/Item.h"

class DatabaseEntry;
class ToolLogic;
namespace Engine {
class SceneObject;
class Sprite;
}

// What a block and an ore have in common. Saves keep a kind's place in its list: add new ones at the end.
class TypeBase : public Object {
    OBJECT(TypeBase, Object)
public:
    int id = 0;  // that place
    std::string Name;
    float Weight = 1;  // against the others of its list

    bool operator==(const TypeBase& other) const { return id == other.id; }
    bool Equals(const TypeBase* other) const { return other && *this == *other; }
    std::string LogName() const override { return Name; }
};

class BlockType : public TypeBase {
    OBJECT(BlockType, TypeBase)
public:
    float OreChanceMultiplier = 1;  // 0 for one that never holds an ore
    bool Transparent = false;       // a hole
    int HP = 1;                     // below 0 nothing breaks it
    // Veins: the strength with which a new tile spreads, and what each step takes from it. The first range holds
    // both of its ends, the second not its upper one.
    IntPair Expand, ExpandReduction;
    std::vector<Ref<Sprite>> Images =
        std::vector<Ref<Sprite>>(5);  // the block, then its upper, right, lower, left edge

    bool IsDestructable() const { return HP >= 0; }
};

enum class RewardType { Fixed, Random };
ENUM(RewardType, Fixed, Random)

class OreType : public TypeBase {
    OBJECT(OreType, TypeBase)
public:
    RewardType Type = RewardType::Fixed;
    Ref<DatabaseEntry> DataID;  // one of that item; for a random ore, what an order of that kind asks for and gives
    Ref<Sprite> Image;          // in a block that still hides it
    Ref<SceneObject> Prefab;    // of a loose one

    // New stacks each time.
    ItemList GetItems() const;
};

enum class PlacementType { AtBlocks = 1, AtEmptySpace = 2, Anywhere = 3 };
ENUM(PlacementType, AtBlocks, AtEmptySpace, Anywhere)
FLAGS(PlacementType)

class Tool : public Object {
    OBJECT(Tool, Object)
public:
    std::string Name;
    Ref<ItemData> Item;  // of which each use takes one
    int Damage = 1;
    PlacementType Placement = PlacementType::AtEmptySpace;
    Ref<SceneObject> ToolPrefab;  // plays its strike; none for no animation

    Tool();
    ~Tool() override;

    int ItemId() const;
    // Throws when "logic" names no ToolLogic.
    ToolLogic& Logic();
    std::string LogName() const override { return Name; }

private:
    TypeSerialized logic;
    Owned<ToolLogic> made;
};

// What a kind of mine authors, and all mines of that kind share. Row 0 is the top one.
class EntityMineSettings : public Object {
    OBJECT(EntityMineSettings, Object)
public:
    static constexpr int mostColumns = 256;

    int GridWidth = 7;
    int GridHeight = 7;  // rows that are there
    int FloorLevel = 7;  // rows that are seen; a hole in the last of them makes the mine descend
    // The first fills a line that would be a wall, the second opens a way down.
    std::vector<Owned<BlockType>> TileTypes;
    std::vector<Ref<Sprite>> DamageFrames;  // for each hit taken
    std::vector<Owned<OreType>> OreTypes;
    float OreChance = 0.05f;
    std::vector<Owned<Tool>> Tools;  // as they are offered

    // Tells what is wrong, and mends it so that a mine still works.
    void OnLoaded() override;
};
