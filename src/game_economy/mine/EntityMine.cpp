/*
 * Keeps a mine's ground as a fixed number of tile rows that sinks as the player digs, with the
 * loose ores lying in it. A hit wears tiles down and frees their ore, the ores fall, and once
 * GotHole is true new rows come in at the bottom while the top ones leave. Tiles are found by
 * local row, but tiles and ores store a Y that goes on counting with the depth. Ores is sorted
 * from the deepest up, which the falling relies on.
 */
#include "game_economy/mine/EntityMine.h"

#include "engine/object/Assets.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "game_economy/mine/ToolLogic.h"
#include "state/entities/ComponentAnimatorData.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"
#include "tourists/clickers/ItemObject.h"

FIELDS(EntityMine, settings)

void EntityMine::OnLoaded() {
    Base::OnLoaded();
    if (settings) return;
    Log::Error("A mine's kind needs \"settings\"", this);
    // Default settings take the place of missing ones, so that methods reading Settings() have an
    // object to work on.
    settings = &Assets::Keep(Make<EntityMineSettings>());
    settings->OnLoaded();
}

void EntityMine::Init() {
    Base::Init();
    ToolLogic::OnToolUsed.AddOnce<&EntityMine::OnToolUsedProxy>(this);
    Regenerate();
}

void EntityMine::OnToolUsedProxy(ToolLogic& logic, const SharedTile& center, const TileList& targets) {
    // Each mine hears of every tool used, so only the owner of the centre tile answers.
    if (center && center->Owner == this) OnToolUsed(logic, center, targets);
}

// Digging

void EntityMine::Hit(int damage, const TileList& tiles) {
    bool wasHit = false;
    for (const SharedTile& tile : tiles) {
        if (!tile || !tile->IsBreakable()) continue;
        wasHit = true;
        tile->HP = std::max(0, tile->HP - damage);
        if (!tile->Transparent()) continue;
        tile->UpdateTileMaskNeighbours();
        if (!tile->Ore) continue;
        const auto ore = std::make_shared<OreItem>(this, tile->X, tile->Y, tile->Ore, tile->Ore->GetItems());
        // The tile gives its ore up as the loose one is made, so another hit can't free it twice.
        tile->Ore = nullptr;
        Ores.push_back(ore);
        SortOres();
        OnOreMined(tile, ore);
    }
    if (!wasHit) return;

    // A second pass, after all tiles have taken their damage, so that visibility is worked out on
    // the finished ground.
    for (const SharedTile& tile : tiles)
        if (tile) SetVisible(tile->X, tile->YLocal());
    OnTilesModified(tiles);
    MoveOres();
    if (!GotHole()) return;
    const int known = depth;
    NextLine();
    // NextLine may go down several lines at once; from depth 12 to 15, OpenWay gets 3.
    OpenWay(depth - known);
}

void EntityMine::SortOres() {
    std::ranges::stable_sort(Ores, std::greater(), [](const SharedOre& ore) { return ore->Y; });
}

void EntityMine::MoveOres() {
    // Each ore falls to the lowest free place above the first solid tile or the floor. The deepest
    // goes first, so those above find it at rest: with ores in rows 2 and 3, rows 4 and 5 open and
    // row 6 solid, the lower lands in 5, then the upper in 4. The copy lets handlers of OnOreMoved
    // change the list.
    for (const SharedOre& ore : std::vector(Ores)) {
        const int start = ore->Y;
        int target = start;
        for (int row = ore->YLocal() + 1; row < Settings().FloorLevel; ++row) {
            const SharedTile& tile = Get(ore->X, row);
            if (!tile) {
                const bool hasRow = row >= 0 && row < int(Tiles.size());
                const std::string length = hasRow ? std::to_string(Tiles[row].size()) : "?";
                Log::Error(
                    Format("Tiles [{0}, {1}] is not in range of Tiles[{2}, {3}]", ore->X, row, length, Tiles.size()));
                continue;
            }
            if (!tile->Transparent()) break;
            auto liesHere = [&](const SharedOre& other) {
                return other != ore && other->X == ore->X && other->Y == tile->Y;
            };
            if (std::ranges::none_of(Ores, liesHere)) target = tile->Y;
        }
        if (target == start) continue;
        ore->Y = target;
        OnOreMoved(ore, start);
    }
    SortOres();
}

bool EntityMine::GatherOre(const SharedOre& ore) {
    const SharedOre gathered = ore;  // the caller's may be its place in the list
    PlayerItems* items = PlayerItems::Get(GetPlayer());
    if (!items || !std::ranges::count(Ores, gathered)) return false;
    if (!items->CanAddItems(gathered->Container, ProcessMethod::Reject)) return false;

    // Out of the ground first, or a save that the gain sets off would have it twice.
    std::erase(Ores, gathered);
    items->AddItems(gathered->Container, ViewGameObject(), ProcessMethod::Reject, DisplayType::Hidden);
    // Summed first and rounded once, so that fractions add up: three items at 0.4 and two more at
    // 0.4 make 2.
    double experience = 0;
    for (const Item& item : gathered->Container)
        if (const ItemData* kind = item.Data()) experience += kind->ExpOnUse * item.Count();
    items->AddItem(Item::ExperienceID(), RoundTo(experience), nullptr, ProcessMethod::NoCheck);
    OnOreGathered(gathered);
    MoveOres();
    return true;
}

void EntityMine::NextLine() {
    constexpr int mostLines = 200;
    // Goes down at least one line and on while there is a hole, but 200 at most, so that ground
    // made of nothing but holes can't keep it looping for ever.
    int lines = 0;
    do Descend();
    while (GotHole() && ++lines < mostLines);
    if (lines == mostLines) Log::Error("A mine has nothing but holes", this);
}

void EntityMine::Descend() {
    // The top row's ores have to leave while it still is row 0. Rotating then moves that row to
    // the end, where the new line replaces it: A B C becomes B C A, then B C D.
    ClearLine(Local2Global(0));
    std::ranges::rotate(Tiles, Tiles.begin() + 1);
    const int last = int(Tiles.size()) - 1, above = last - 1;
    Tiles[last] = GenerateLine(last ? &Tiles[above] : nullptr);
    UpdateMasks(std::max(0, last - 2));
    for (int x = Settings().GridWidth - 1; x >= 0; --x)
        if (const SharedTile& tile = Get(x, above); tile && tile->IsVisible) SetVisible(x, above);
    OnLineAdded(Tiles[last], Depth());
    MoveOres();
}

// Nothing is lost: what finds no room lies around the mine.
void EntityMine::ClearLine(int line) {
    // Reversed, the list runs from the top down. The copy is needed as GatherOre and erase change
    // Ores. Y is read live, so an ore that has meanwhile fallen below the line is spared.
    for (const SharedOre& ore : std::vector(Ores) | std::views::reverse) {
        if (ore->Y > line || GatherOre(ore)) continue;
        std::erase(Ores, ore);
        Drop(*ore);
    }
}

void EntityMine::Drop(const OreItem& ore) const {
    constexpr float farthest = 4;
    for (const Item& item : ore.Container) {
        if (!item) continue;
        const float x = Random::Range(-farthest, farthest), z = Random::Range(-farthest, farthest);
        ItemObject::Create(item, ViewObjectWorldPosition() + Vector3(x, 0, z));
    }
}

// The building

bool EntityMine::GotTools() const {
    const PlayerItems* items = PlayerItems::Get(GetPlayer());
    return items && std::ranges::any_of(Settings().Tools,
                                        [&](const Tool* tool) { return items->ItemCount(tool->ItemId()) > 0; });
}

void EntityMine::PlayAnimation(bool isEnabled) {
    if (anim) anim->SetBool("IsEnabled", isEnabled);
}

void EntityMine::OnViewEnable() {
    Base::OnViewEnable();
    // Listening ends whenever the view is disabled, so each enabling sets it up again; before the
    // repair it waits for that alone.
    if (IsRepaired()) PlayerOnRepaired();
    else heard.To<&Self::PlayerOnRepaired>(OnRepaired);
}

void EntityMine::PlayerOnRepaired() {
    PlayAnimation(GotTools());
    if (PlayerItems* items = PlayerItems::Get(GetPlayer())) heard.To<&Self::ItemsChanged>(items->ItemsUpdatedEvent);
}

void EntityMine::ItemsChanged(int id, double) {
    if (std::ranges::count(Settings().Tools, id, [](const Tool* tool) { return tool->ItemId(); }))
        PlayAnimation(GotTools());
}

void EntityMine::OnViewDisable() {
    Base::OnViewDisable();
    heard.Stop();
}

// Saving

JsonObject EntityMine::Serialize() {
    JsonObject json = Base::Serialize();
    json.Set("c", currentOreChance);
    json.Set("o", SaveOres());
    json.Set("t", SaveTiles());
    return json;
}

JsonArray EntityMine::SaveOres() const {
    JsonArray saved;
    for (const SharedOre& ore : Ores) {
        JsonObject record{{"x", ore->X}, {"y", ore->Y}, {"o", ore->Ore->id}};
        // Random contents may come out differently when drawn again, so they are written out; for
        // other types LoadOres asks the kind.
        if (ore->Ore->Type == RewardType::Random) {
            JsonArray contents;
            for (const Item& item : ore->Container) contents.Add(item.Serialize());
            record.Set("r", contents);
        }
        saved.Add(record);
    }
    return saved;
}

JsonArray EntityMine::SaveTiles() const {
    JsonArray saved;
    for (const SharedTile& tile : Tiles | std::views::join) {
        // Written row by row, since LoadTiles gets the place from the index. Strength is left out
        // while it equals the block's own, which is also the default on loading.
        JsonObject record{{"x", tile->X}, {"y", tile->Y}, {"b", tile->Block->id}};
        if (tile->Ore) record.Set("o", tile->Ore->id);
        if (tile->HP != tile->Block->HP) record.Set("h", tile->HP);
        if (tile->IsVisible) record.Set("v", true);
        if (tile->Expand > 0) record.Set("e", tile->Expand);
        saved.Add(record);
    }
    return saved;
}

void EntityMine::Deserialize(const JsonObject& json) {
    Base::Deserialize(json);
    Ores.clear();
    const JsonArray tiles = json.GetArray("t");
    if (tiles.Count() == size_t(Settings().GridWidth * Settings().GridHeight)) {
        currentOreChance = json.GetWithin("c", Settings().OreChance, 0, 1);
        // Tiles come first, as they settle the depth that bounds the ores' Y.
        LoadTiles(tiles);
        LoadOres(json.GetArray("o"));
    } else if (json.Has("t")) {
        Log::Warning(Format("The saved ground of {0} has another size; it begins anew", Name()));
    }
    SortOres();
    UpdateMasks(0);
    CheckPassable();
}

// Where a tile lies follows from its place in the list, so that a wrong record can't tear the ground apart.
void EntityMine::LoadTiles(const JsonArray& saved) {
    constexpr int mostLines = 1'000'000'000, mostStrength = 1000;
    depth = Settings().GridHeight;
    // A deepest y of 24 gives depth 25; the result is never less than the grid's height.
    for (const JsonValue& record : saved) depth = std::max(depth, record["y"].Within(0, 0, mostLines) + 1);

    int unknown = 0;
    for (size_t i = 0; i < saved.Count(); ++i) {
        const JsonObject record = saved[i].AsObject();
        // With a width of 6, record 13 is row 2, column 1.
        const int row = int(i) / Settings().GridWidth, kind = record.GetIndex("b", Settings().TileTypes.size());
        unknown += kind < 0 && record.Has("b");
        Tile& tile = *Tiles[row][i % Settings().GridWidth];
        tile.Y = Local2Global(row);
        tile.Block = Settings().TileTypes[std::max(kind, 0)];
        tile.HP = record.GetWithin("h", tile.Block->HP, -1, mostStrength);
        tile.IsVisible = record.Get("v", false);
        tile.Expand = record.GetWithin("e", 0, 0, mostStrength);
        const int ore = record.GetIndex("o", Settings().OreTypes.size());
        // Asked after block and strength are set; an open tile holds no ore, just as Hit leaves
        // it.
        tile.Ore = ore < 0 || tile.Transparent() ? nullptr : Settings().OreTypes[ore].Get();
    }
    if (unknown) Log::Warning(Format("{0} had {1} blocks of unknown kinds", Name(), unknown));
}

void EntityMine::LoadOres(const JsonArray& saved) {
    const size_t most = Tiles.size() * Settings().GridWidth;  // no tile holds two
    int dropped = 0;
    for (const JsonValue& value : saved) {
        const JsonObject record = value.AsObject();
        const int kind = record.Has("o") ? record.GetIndex("o", Settings().OreTypes.size()) : 0;
        if (kind < 0 || Settings().OreTypes.empty() || Ores.size() >= most) {
            ++dropped;
            continue;
        }
        auto ore = std::make_shared<OreItem>(this, 0, 0, Settings().OreTypes[kind]);
        ore->X = record.GetWithin("x", 0, 0, Settings().GridWidth - 1);
        ore->Y = record.GetWithin("y", 0, Local2Global(0), depth - 1);
        for (const JsonValue& item : record.GetArray("r"))
            if (Item read(item.AsObject()); read.Data() && read.Count() > 0) ore->Container.push_back(read);
        // An ore saved without usable contents gets those of its kind.
        if (ore->Container.empty()) ore->Container = ore->Ore->GetItems();
        Ores.push_back(ore);
    }
    if (dropped) Log::Warning(Format("{0} had {1} loose ores of unknown kinds", Name(), dropped));
}
