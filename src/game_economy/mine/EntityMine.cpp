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
    settings = &Assets::Keep(Make<EntityMineSettings>());
    settings->OnLoaded();
}

void EntityMine::Init() {
    Base::Init();
    ToolLogic::OnToolUsed.AddOnce<&EntityMine::OnToolUsedProxy>(this);
    Regenerate();
}

void EntityMine::OnToolUsedProxy(ToolLogic& logic, const SharedTile& center, const TileList& targets) {
    if (center && center->Owner == this) OnToolUsed(logic, center, targets);
}

// The ground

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
    if (*tile.Block == *source.Block || source.Expand < tile.Expand) return;

    tile.Block = source.Block;
    tile.HP = source.HP;
    if (tile.Ore && (tile.Block->Transparent || !tile.IsDestructable())) {
        tile.Ore = nullptr;
        MissOre();
    }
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
            MissOre();
        } else if (Random::Value() <= currentOreChance * multiplier) {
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
    Vector2Int lowest{0, -1};
    for (int x = Settings().GridWidth - 1; x >= 0; --x) {
        const SharedTile& start = Get(x, 0);
        if (!start->IsVisible || !start->IsDestructable()) continue;
        Vector2Int reached;
        if (FindWayDown(x, 0, reached)) return;
        if (reached.y > lowest.y) lowest = reached;
    }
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
        tile->Ore = nullptr;
        Ores.push_back(ore);
        SortOres();
        OnOreMined(tile, ore);
    }
    if (!wasHit) return;

    for (const SharedTile& tile : tiles)
        if (tile) SetVisible(tile->X, tile->YLocal());
    OnTilesModified(tiles);
    MoveOres();
    if (!GotHole()) return;
    const int known = depth;
    NextLine();
    OpenWay(depth - known);
}

void EntityMine::SortOres() {
    std::ranges::stable_sort(Ores, std::greater(), [](const SharedOre& ore) { return ore->Y; });
}

void EntityMine::MoveOres() {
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
    int lines = 0;
    do Descend();
    while (GotHole() && ++lines < mostLines);
    if (lines == mostLines) Log::Error("A mine has nothing but holes", this);
}

void EntityMine::Descend() {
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
    if (IsRepaired()) PlayerOnRepaired();
    else OnRepaired.AddOnce<&EntityMine::PlayerOnRepaired>(this);
}

void EntityMine::PlayerOnRepaired() {
    OnRepaired.Remove<&EntityMine::PlayerOnRepaired>(this);
    PlayAnimation(GotTools());
    if (PlayerItems* items = PlayerItems::Get(GetPlayer()))
        items->ItemsUpdatedEvent.AddOnce<&EntityMine::ItemsChanged>(this);
}

void EntityMine::ItemsChanged(int id, double) {
    if (std::ranges::count(Settings().Tools, id, [](const Tool* tool) { return tool->ItemId(); }))
        PlayAnimation(GotTools());
}

void EntityMine::OnViewDisable() {
    Base::OnViewDisable();
    OnRepaired.Remove<&EntityMine::PlayerOnRepaired>(this);
    if (PlayerItems* items = PlayerItems::Get(GetPlayer()))
        items->ItemsUpdatedEvent.Remove<&EntityMine::ItemsChanged>(this);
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
    for (const JsonValue& record : saved) depth = std::max(depth, record["y"].Within(0, 0, mostLines) + 1);

    int unknown = 0;
    for (size_t i = 0; i < saved.Count(); ++i) {
        const JsonObject record = saved[i].AsObject();
        const int row = int(i) / Settings().GridWidth, kind = record.GetIndex("b", Settings().TileTypes.size());
        unknown += kind < 0 && record.Has("b");
        Tile& tile = *Tiles[row][i % Settings().GridWidth];
        tile.Y = Local2Global(row);
        tile.Block = Settings().TileTypes[std::max(kind, 0)];
        tile.HP = record.GetWithin("h", tile.Block->HP, -1, mostStrength);
        tile.IsVisible = record.Get("v", false);
        tile.Expand = record.GetWithin("e", 0, 0, mostStrength);
        const int ore = record.GetIndex("o", Settings().OreTypes.size());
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
        if (ore->Container.empty()) ore->Container = ore->Ore->GetItems();
        Ores.push_back(ore);
    }
    if (dropped) Log::Warning(Format("{0} had {1} loose ores of unknown kinds", Name(), dropped));
}

// A tile

EntityMine::Tile::Tile(EntityMine& owner, int x, int line, BlockType& block)
    : Owner(&owner), X(x), Y(line), Block(&block), HP(block.HP),
      Expand(Random::Range(block.Expand.Left, block.Expand.Right + 1)) {}

std::string EntityMine::Tile::ToString() const { return Format("{0} [{1}, {2}]", Block->Name, X, Y); }

EntityMine::Tile* EntityMine::Tile::Neighbour(Vector2Int direction) const {
    return Owner ? Owner->Get(X + direction.x, YLocal() + direction.y).get() : nullptr;
}

static void SetBit(int& mask, int bit, bool value) { mask = value ? mask | 1 << bit : mask & ~(1 << bit); }

bool EntityMine::Tile::CheckConnection(int x, int y) const { return CheckConnection(Owner->Get(x, y).get()); }
bool EntityMine::Tile::CheckConnection(const Tile* other) const {
    return other && *other->Block == *Block && other->Transparent() == Transparent();
}

void EntityMine::Tile::UpdateTileMask() {
    for (int i = 0; i < int(std::size(Dir4)); ++i) UpdateTileMask(i);
}
void EntityMine::Tile::UpdateTileMask(int direction) {
    UpdateTileMask(direction, CheckConnection(Neighbour(Dir4[direction])));
}
void EntityMine::Tile::UpdateTileMask(int direction, bool isConnected) { SetBit(Mask, direction, isConnected); }
void EntityMine::Tile::UpdateTileMaskNeighbours() const {
    for (int i = 0; i < int(std::size(Dir4)); ++i)
        if (Tile* other = Neighbour(Dir4[i])) other->UpdateTileMask((i + 2) % 4, other->CheckConnection(this));
}

bool EntityMine::Tile::CheckShadow(int x, int y) const { return CheckShadow(Owner->Get(x, y).get()); }

void EntityMine::Tile::UpdateShadowMask() {
    for (int i = 0; i < int(std::size(Dir8)); ++i) UpdateShadowMask(i);
}
void EntityMine::Tile::UpdateShadowMask(int direction) {
    UpdateShadowMask(direction, CheckShadow(Neighbour(Dir8[direction])));
}
void EntityMine::Tile::UpdateShadowMask(int direction, bool isShadow) { SetBit(ShadowMask, direction, isShadow); }
void EntityMine::Tile::UpdateShadowMaskkNeighbours() const {
    for (int i = 0; i < int(std::size(Dir8)); ++i)
        if (Tile* other = Neighbour(Dir8[i])) other->UpdateShadowMask((i + 4) % 8, !IsVisible);
}

std::string EntityMine::OreItem::ToString() const { return Format("{0} [{1}, {2} ({3})]", Ore->Name, X, Y, YLocal()); }
