/*
 * Readies the authored data of a mine for play. OnLoaded drops empty entries, gives each block and
 * ore kind its place in the list as id, and brings the sizes into range, so that the ground can
 * index rows and the first two block kinds unchecked. It also has each tool make its logic, which
 * the tool then keeps. GetItems turns an ore into stacks when asked.
 */
#include "game_economy/mine/EntityMineSettings.h"

#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/scene/SceneObject.h"
#include "engine/system/Log.h"
#include "game_economy/mine/ToolLogic.h"
#include "quests/orders/QuestInfo.h"
#include "quests/orders/TaskData.h"

FIELDS(TypeBase, Name, Weight)
FIELDS(BlockType, OreChanceMultiplier, Transparent, HP, Expand, ExpandReduction, Images)
FIELDS(OreType, Type, DataID, Image, Prefab)
FIELDS(Tool, Name, Item, Damage, Placement, ToolPrefab, logic)
FIELDS(EntityMineSettings, GridWidth, GridHeight, FloorLevel, TileTypes, DamageFrames, OreTypes, OreChance, Tools)

ItemList OreType::GetItems() const {
    DatabaseEntry* source = DataID;
    if (Type == RewardType::Fixed) return {Item(dynamic_cast<ItemData*>(source), 1)};
    auto* generator = dynamic_cast<TaskData*>(source);
    // A DataID that is no TaskData, or a generator that returns no order, gives an empty list and
    // no error.
    const SharedOrder order = generator ? generator->Generate() : nullptr;
    ItemList items;
    if (!order) return items;
    auto isThere = [](const ::Item& item) { return bool(item); };
    std::ranges::copy_if(order->Tasks, std::back_inserter(items), isThere);
    std::ranges::copy_if(order->Rewards, std::back_inserter(items), isThere);
    return items;
}

Tool::Tool() = default;
Tool::~Tool() = default;

int Tool::ItemId() const { return Item ? Item->id : ::Item::NoKind; }

// Made at the first call and kept. A failed call throws before made is set, so the next one tries
// again.
ToolLogic& Tool::Logic() {
    if (made) return *made;
    Owned<ToolLogic> fresh = logic.Create<ToolLogic>();
    if (!fresh) throw std::logic_error(Format("The tool {0} needs a ToolLogic, not \"{1}\"", Name, logic.Name()));
    fresh->Settings = this;
    made = std::move(fresh);
    return *made;
}

void EntityMineSettings::OnLoaded() {
    auto expect = [](bool holds, std::string_view what) {
        if (!holds) Log::Error(Format("Mine settings: {0}", what));
        return holds;
    };
    auto number = [](auto& kinds) {
        std::erase_if(kinds, [](const auto& kind) { return !kind; });
        for (size_t i = 0; i < kinds.size(); ++i) kinds[i]->id = int(i);
    };
    number(TileTypes);
    number(OreTypes);

    if (!expect(GridWidth >= 1 && GridWidth <= mostColumns, Format("GridWidth must be from 1 to {0}", mostColumns)))
        GridWidth = Clamp(GridWidth, 1, mostColumns);
    // Mended before FloorLevel, whose upper limit it is: a height of 0 and a floor of 7 both
    // become 1.
    if (!expect(GridHeight >= 1, "GridHeight must be 1 at least")) GridHeight = 1;
    if (!expect(FloorLevel >= 1 && FloorLevel <= GridHeight, "FloorLevel must be from 1 to GridHeight"))
        FloorLevel = Clamp(FloorLevel, 1, GridHeight);

    expect(TileTypes.size() >= 2, "TileTypes needs two kinds at least");
    while (TileTypes.size() < 2) TileTypes.push_back(Make<BlockType>());
    // Once more, for the kinds just added: blocks are compared by id, and two that share id 0
    // would count as one kind.
    number(TileTypes);
    // What fills a line keeps the strength of the block that was there, so it spreads although it has none of its own.
    const bool gotVeins = std::ranges::any_of(TileTypes, [](const BlockType* kind) { return kind->Expand.Right > 0; });
    for (BlockType* kind : TileTypes) {
        const IntPair& lost = kind->ExpandReduction;
        const bool spreads = kind->Expand.Right > 0 || (gotVeins && kind->id == 0);
        // The upper end of the loss is not drawn, so {0, 1} takes nothing while {0, 2} may take 1.
        // A hole that loses nothing could grow into each new line, and a mine goes on down while
        // its floor has a hole.
        const bool isEndless = kind->Transparent && spreads && std::max(lost.Left, lost.Right - 1) < 1;
        if (!expect(!isEndless, Format("{0} would spread for ever: it needs an ExpandReduction", kind->Name)))
            kind->ExpandReduction = {1, 1};
    }
    std::erase_if(Tools, [&](const Owned<Tool>& tool) { return !tool || !Guarded(this, [&] { tool->Logic(); }); });
}
