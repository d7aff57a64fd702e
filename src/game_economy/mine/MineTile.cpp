/*
 * Keeps two bit masks that tell how a tile meets its surroundings: which of four neighbours are
 * joined to it, and which of eight are not seen. UpdateTileMask and UpdateShadowMask read the
 * neighbours afresh, while the variants for neighbours write one changed tile's state into the
 * masks around it. Lookups go through the Owner's grid by row, so a tile's line number is
 * converted first.
 */
#include "game_economy/mine/EntityMine.h"

// Range leaves out its upper end, hence the + 1: an Expand of {0, 2} gives 0, 1 or 2.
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
    // A broken block is not joined to a whole one of its kind, and nothing is joined to the edge
    // of the grid.
    return other && *other->Block == *Block && other->Transparent() == Transparent();
}

void EntityMine::Tile::UpdateTileMask() {
    for (int i = 0; i < int(std::size(Dir4)); ++i) UpdateTileMask(i);
}
void EntityMine::Tile::UpdateTileMask(int direction) {
    UpdateTileMask(direction, CheckConnection(Neighbour(Dir4[direction])));
}
void EntityMine::Tile::UpdateTileMask(int direction, bool isConnected) { SetBit(Mask, direction, isConnected); }
// The way back is two places on in Dir4: the right neighbour, 1, has this tile on its left, 3.
void EntityMine::Tile::UpdateTileMaskNeighbours() const {
    for (int i = 0; i < int(std::size(Dir4)); ++i)
        if (Tile* other = Neighbour(Dir4[i])) other->UpdateTileMask((i + 2) % 4, other->CheckConnection(this));
}

bool EntityMine::Tile::CheckShadow(int x, int y) const { return CheckShadow(Owner->Get(x, y).get()); }

// What lies outside the grid counts as unseen, so in column 0 the bits 0, 1 and 7 stay set.
void EntityMine::Tile::UpdateShadowMask() {
    for (int i = 0; i < int(std::size(Dir8)); ++i) UpdateShadowMask(i);
}
void EntityMine::Tile::UpdateShadowMask(int direction) {
    UpdateShadowMask(direction, CheckShadow(Neighbour(Dir8[direction])));
}
void EntityMine::Tile::UpdateShadowMask(int direction, bool isShadow) { SetBit(ShadowMask, direction, isShadow); }
// In Dir8 the opposite is four places on: upper left is 1, lower right 5.
void EntityMine::Tile::UpdateShadowMaskkNeighbours() const {
    for (int i = 0; i < int(std::size(Dir8)); ++i)
        if (Tile* other = Neighbour(Dir8[i])) other->UpdateShadowMask((i + 4) % 8, !IsVisible);
}

std::string EntityMine::OreItem::ToString() const { return Format("{0} [{1}, {2} ({3})]", Ore->Name, X, Y, YLocal()); }
