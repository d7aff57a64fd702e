#pragma once

#include "engine/object/Listening.h"
#include "engine/scene/Spawned.h"
#include "game_economy/mine/EntityMine.h"
#include "game_economy/mine/UIMineTile.h"
#include "ui/windows/EntityWindowBase.h"
#include "ui/windows/ITargetedWindow.h"

namespace Engine {
class Frame;
class ParticleSystem;
class Text;
}
class AudioObject;
class GUIList;
class ResourceIndicator;
class UIMineItem;

// A cut through the ground of a mine, into which tools are dragged. The model changes at once; what it tells becomes a
// queue of animations, and until that has played, nothing more is dug or collected.
class UIMine : public EntityWindowBase, public ITargetedWindow {
    OBJECT(UIMine, EntityWindowBase)
public:
    using Tile = EntityMine::Tile;
    using SharedTile = EntityMine::SharedTile;
    using SharedOre = EntityMine::SharedOre;
    using TileList = EntityMine::TileList;

    static constexpr int NormalPriority = 100;

    // One of the two functions is set.
    struct AnimationQueueElement {
        int Priority = NormalPriority;           // the lower plays first
        std::function<Routine()> Function = {};  // makes what is played to its end
        std::function<void()> Action = {};       // done at once
        const void* Reference = nullptr;         // two with the same one are the same animation
    };

    // For a repaired mine of the local player.
    using EntityWindowBase::Open;
    bool Open(EntityBase* entity) override;
    EntityMine* Target() const { return target; }
    std::vector<Ref<EntityBase>> GetTargets() const override;

    // False while animations play.
    bool IsInteractable() const { return !animationRoutine.IsRunning(); }
    // By column and seen row; none outside.
    UIMineTile* GetTile(int x, int row) const;
    // That of a tile of the model, where it is drawn now.
    UIMineTile* GetTile(const Tile& tile) const { return GetTile(tile.X, tile.Y - local2global); }
    // The middle of a tile in its layout. Without the flag, y is the number of a line.
    Vector3 GetGridPosition(int x, int y, bool isLocal = false) const;
    // What holds loose ores, tools at work and the dust of blocks.
    SceneObject& EffectsLayout() const;
    Sprite* ShadowPart(int number) const;

    void SetHighlight(const TileList& tiles, UIMineTile::HighlightType type);
    void HideHighlight();

    // One whose reference is queued already takes its place, or is dropped.
    void AddAnimation(AnimationQueueElement element, bool isOverride = false);

    void OreCreate(const SharedOre& ore) { OreCreate(ore, ore->X, ore->Y); }
    void OreCreate(const SharedOre& ore, int x, int line);
    void OreDestroy(UIMineItem* view, bool destroy);
    UIMineItem* OreFind(const SharedOre& ore) const;
    // The model's own.
    SharedOre OreFind(int x, int line) const;
    const std::vector<Ref<UIMineItem>>& OreViews() const { return Ores; }

    void StartDescending();
    void StopDescending();

    void OnWake() override;
    void OnDisable() override;

protected:
    bool TryOpen() override { return bool(target); }
    void OnOpen() override;
    void OnClose() override;

private:
    using Views = std::vector<Ref<UIMineTile>>;

    void Init();
    void ResetTiles();
    void ClearEffects();
    void AddTile(const SharedTile& tile, int x, int row);
    UIMineTile& TilePop();
    void TilePush(UIMineTile* view);
    void SortTiles();
    Ref<UIMineTile>& PlaceOf(int x, int row) { return Tiles[size_t(row * GridWidth + x)]; }

    void OnLineAdded(const TileList& line, int depth);
    void OnToolUsed(ToolLogic& logic, const SharedTile& tile, const TileList& targets);
    void OnTilesModified(const TileList& tiles);
    void OnVisibilityChanged(const TileList& tiles);
    void OreMined(const SharedTile& tile, const SharedOre& ore);
    void OreGathered(const SharedOre& ore);
    void OreMoved(const SharedOre& ore, int lineFrom);

    Routine PlayAnimationRoutine();
    Routine OnLineAddedRoutine(TileList newLine, int depth, int offset);
    Routine GatherAnim(SharedOre ore);
    Routine OreMovedRoutine(SharedOre ore, int lineFrom);
    void RefreshTiles(const TileList& tiles);
    void RefreshShadows(const TileList& tiles);
    Views NextLine(const TileList& newLine);
    void RemoveLostOres();

    Ref<Frame> Layout, OresLayout, Scroller;
    Ref<UIMineTile> TilePrefab;  // its size is that of a tile
    Ref<Text> DepthCounter;
    Ref<ParticleSystem> DustParticles;
    Ref<GUIList> Tools;
    Ref<ResourceIndicator> Box;  // where collected ores fly to
    std::vector<Ref<Sprite>> ShadowParts;

    Ref<EntityMine> target;
    Listening heard{this};
    float tileWidth = 0, tileHeight = 0;
    float offsetX = 0, offsetY = 0;  // of the first tile's middle
    int local2global = 0;            // the line of the first row, as it is drawn
    int GridWidth = 0, GridHeight = 0;
    Views Tiles;  // row by row
    Views activeTiles, TilePool, currentHighlight;
    std::vector<Ref<UIMineItem>> Ores;
    Vector2 scrollerDefaultPosition;

    std::vector<AnimationQueueElement> animationQueue;
    RoutineHandle animationRoutine;
    Spawned<AudioObject> descendSound;
};
