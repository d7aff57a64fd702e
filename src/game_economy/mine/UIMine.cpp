/*
 * Draws the upper rows of a mine as a grid of pooled tile views, with loose ores in a layout of
 * their own, and plays the changes of the model one after another. OnOpen subscribes to the mine
 * and builds the picture from it; after that the listeners queue animations, which
 * PlayAnimationRoutine takes out by priority. The views therefore lag behind the model:
 * local2global moves on only when the animation of a new line has its turn, and lookups from model
 * to view must go through it. OnClose drops what is unplayed, as the next opening builds afresh.
 */
#include "game_economy/mine/UIMine.h"

#include "camera/sound/Sound.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Strings.h"
#include "engine/ui/Frame.h"
#include "engine/ui/Text.h"
#include "game_economy/mine/UIMineItem.h"
#include "game_economy/mine/UIMineTool.h"
#include "game_economy/mine/UIMineToolAnimation.h"
#include "presentation/drops/DropAnimator.h"
#include "presentation/effects/AudioController.h"
#include "state/items/PlayerItems.h"
#include "state/player/Player.h"
#include "ui/counters/ResourceIndicator.h"
#include "ui/lists/GUIList.h"

FIELDS(UIMine, Layout, OresLayout, Scroller, TilePrefab, DepthCounter, DustParticles, Tools, Box, ShadowParts)

void UIMine::OnWake() {
    const Vector2 tile = Frame::Of(TilePrefab->GetObject()).Size();
    tileWidth = tile.x;
    tileHeight = tile.y;
    TilePrefab->GetObject().SetActive(false);
    scrollerDefaultPosition = Scroller->AnchoredPosition();
}

bool UIMine::Open(EntityBase* entity) {
    if (IsOpened()) return false;
    auto* mine = dynamic_cast<EntityMine*>(entity);
    return mine && mine->IsRepaired() && Player::IsCurrent(mine->GetPlayer()) && OpenFor(target, mine);
}

std::vector<Ref<EntityBase>> UIMine::GetTargets() const {
    return target ? std::vector{Ref<EntityBase>(target)} : std::vector<Ref<EntityBase>>();
}

void UIMine::OnOpen() {
    heard.To<&Self::CloseAll>(target->OnThisEntityDestroy);
    heard.To<&Self::OnLineAdded>(target->OnLineAdded);
    heard.To<&Self::OnToolUsed>(target->OnToolUsed);
    heard.To<&Self::OnTilesModified>(target->OnTilesModified);
    heard.To<&Self::OnVisibilityChanged>(target->OnTileVisibilityChanged);
    heard.To<&Self::OreMined>(target->OnOreMined);
    heard.To<&Self::OreGathered>(target->OnOreGathered);
    heard.To<&Self::OreMoved>(target->OnOreMoved);
    Init();
}

void UIMine::OnClose() {
    // Events end first, so that nothing new is queued while the rest is taken down.
    heard.Stop();
    HideHighlight();
    animationRoutine.Stop();
    animationQueue.clear();
    StopDescending();
}

void UIMine::OnDisable() { ClearEffects(); }

// The views

void UIMine::Init() {
    GridWidth = target->Settings().GridWidth;
    GridHeight = target->Settings().FloorLevel;
    // Centres the columns: with a layout of 700, tiles of 100 and 6 columns, 50 stays free on the
    // left and the first middle is at 100.
    offsetX = (Layout->Size().x - tileWidth * float(GridWidth)) / 2 + tileWidth / 2;
    offsetY = -tileHeight / 2;
    Tiles.assign(size_t(GridWidth * GridHeight), nullptr);

    Tools->Clear();
    int place = 0;
    for (Tool* tool : target->Settings().Tools) Tools->GetItem<UIMineTool>(place++)->Init(*tool);
    ResetTiles();
}

void UIMine::ResetTiles() {
    // Comes before the ores and the sorting, as both count their rows from this line.
    local2global = target->Local2Global(0);
    Scroller->SetAnchoredPosition(scrollerDefaultPosition);
    while (!activeTiles.empty()) TilePush(activeTiles.back());
    ClearEffects();
    for (int row = 0; row < GridHeight; ++row)
        for (int x = 0; x < GridWidth; ++x) AddTile(target->Get(x, row), x, row);
    for (const SharedOre& ore : target->Ores) OreCreate(ore);
    SortTiles();
    DepthCounter->SetText(ToText(target->Depth()));
}

// Also ores that are on their way to the counter, which have left the layout.
void UIMine::ClearEffects() {
    auto clear = [](SceneObject& object) {
        object.SetActive(false);
        Destroy(&object);
    };
    Ores.clear();
    for (UIMineItem* ore : GetObject().GetComponentsBelow<UIMineItem>(true)) clear(ore->GetObject());
    // Goes over a copy of the children, so that destroying them can't disturb the loop.
    for (SceneObject* effect : std::vector(EffectsLayout().Children())) clear(*effect);
}

UIMineTile* UIMine::GetTile(int x, int row) const {
    const bool isInside = x >= 0 && x < GridWidth && row >= 0 && row < GridHeight;
    return isInside ? Tiles[size_t(row * GridWidth + x)].Get() : nullptr;
}

Vector3 UIMine::GetGridPosition(int x, int y, bool isLocal) const {
    const int row = isLocal ? y : y - local2global;
    return {offsetX + tileWidth * float(x), offsetY - tileHeight * float(row), 0};
}

SceneObject& UIMine::EffectsLayout() const { return OresLayout->GetObject(); }

Sprite* UIMine::ShadowPart(int number) const {
    return number < std::ssize(ShadowParts) ? ShadowParts[size_t(number)].Get() : nullptr;
}

void UIMine::AddTile(const SharedTile& tile, int x, int row) {
    UIMineTile& view = TilePop();
    PlaceOf(x, row) = &view;
    view.Init(tile);
    view.GetObject().SetLocalPosition(GetGridPosition(x, row, true));
}

UIMineTile& UIMine::TilePop() {
    UIMineTile* view = nullptr;
    // An entry of the pool may read as null by now; such entries are dropped until a living view
    // turns up.
    while (!view && !TilePool.empty()) {
        view = TilePool.back();
        TilePool.pop_back();
    }
    if (!view) view = &Instantiate(*TilePrefab, &Layout->GetObject());
    view->GetObject().SetActive(true);
    activeTiles.push_back(view);
    return *view;
}

void UIMine::TilePush(UIMineTile* view) {
    // Erased before the null check, so that null entries leave the list too; otherwise the loop in
    // ResetTiles would never end.
    std::erase(activeTiles, view);
    if (!view) return;
    view->Deinit();
    view->GetObject().SetActive(false);
    // Keeps unused views behind the active ones, whose sibling indices SortTiles counts from 0.
    view->GetObject().SetAsLastSibling();
    TilePool.push_back(view);
}

// Higher kinds lie over lower ones, and lower lines over upper ones.
void UIMine::SortTiles() {
    std::ranges::stable_sort(activeTiles, std::less(), [this](const UIMineTile* view) {
        const Tile& tile = *view->Target();
        // With 6 columns, block id 2 at column 3 of row 4 gets 3 + 24 + 2000 = 2027. During a
        // scroll the leaving views count as row -1, so the kinds stay apart only while the grid
        // and one more row have no more than 1000 tiles.
        return tile.X + GridWidth * (tile.Y - local2global) + 1000 * tile.Block->id;
    });
    for (size_t i = 0; i < activeTiles.size(); ++i) activeTiles[i]->GetObject().SetSiblingIndex(int(i));
}

void UIMine::SetHighlight(const TileList& tiles, UIMineTile::HighlightType type) {
    // Views that are highlighted again right away go on from the colour they have, as their pulse
    // starts from it.
    HideHighlight();
    for (const SharedTile& tile : tiles | std::views::reverse) {
        UIMineTile* view = tile ? GetTile(*tile) : nullptr;
        if (!view) continue;
        view->ShowHighlight(type);
        currentHighlight.push_back(view);
    }
}

void UIMine::HideHighlight() {
    for (UIMineTile* view : currentHighlight)
        if (view) view->HideHightlight(false);
    currentHighlight.clear();
}

// The queue

void UIMine::AddAnimation(AnimationQueueElement element, bool isOverride) {
    auto isSame = [&](const AnimationQueueElement& other) {
        // Elements without a reference never match, so they are neither dropped nor replaced.
        return element.Reference && other.Reference == element.Reference;
    };
    // An overriding element doesn't inherit the position of the old one; it is queued behind the
    // others of its priority.
    if (isOverride) std::erase_if(animationQueue, isSame);
    else if (std::ranges::any_of(animationQueue, isSame)) return;
    // Equal priorities keep the order of their arrival: in a queue of 100, 100, 101, a new 100
    // goes third, before the 101.
    const auto later =
        std::ranges::upper_bound(animationQueue, element.Priority, std::less(), &AnimationQueueElement::Priority);
    animationQueue.insert(later, std::move(element));
    // From here until the queue has run dry, IsInteractable is false.
    if (!animationRoutine.IsRunning()) StartRoutine(animationRoutine, PlayAnimationRoutine());
}

Routine UIMine::PlayAnimationRoutine() {
    // Until all that one change of the model tells is queued, and in its order.
    co_await NextFrame();
    co_await NextFrame();
    while (!animationQueue.empty()) {
        // Taken out before it is played, because playing it may queue others and move the vector's
        // elements. From then on its reference no longer blocks a new one.
        const AnimationQueueElement element = std::move(animationQueue.front());
        animationQueue.erase(animationQueue.begin());
        // An action is done within the same frame, and the loop goes on; a function holds up the
        // queue until its routine has ended.
        if (element.Action) {
            element.Action();
            continue;
        }
        Routine animation = element.Function();
        co_await NextFrame();
        co_await animation;
    }
}

// What the model tells. It goes on at once, so whatever may change until its turn is taken now.

void UIMine::OnLineAdded(const TileList&, int depth) {
    // Only the addresses matter, as references that are the same at each call.
    static constexpr char starting = 0, stopping = 0;
    AddAnimation({.Action = [this] { StartDescending(); }, .Reference = &starting});
    // Has no reference, so each line gets its own scroll. The row and its offset are copied now,
    // since the model may have moved on when the scroll begins.
    AddAnimation({.Function = [this, depth, line = target->Tiles[size_t(GridHeight - 1)],
                               offset = target->Local2Global(0)] { return OnLineAddedRoutine(line, depth, offset); }});
    // Its higher number puts the stop behind all lines that are waiting. Two lines queued together
    // play as start, line, line, stop: the second start and the second stop are dropped as
    // duplicates.
    AddAnimation({.Priority = NormalPriority + 1, .Action = [this] { StopDescending(); }, .Reference = &stopping});
}

void UIMine::OnToolUsed(ToolLogic& logic, const SharedTile& tile, const TileList& targets) {
    AddAnimation({.Function = [this, tile, tool = logic.Settings, targets] {
        return UIMineToolAnimation::PlayAnimation(this, tile, tool, targets);
    }});
}

void UIMine::OnTilesModified(const TileList& tiles) {
    AddAnimation({.Action = [this, tiles] { RefreshTiles(tiles); }});
}

void UIMine::OnVisibilityChanged(const TileList& tiles) {
    AddAnimation({.Action = [this, tiles] { RefreshShadows(tiles); }});
}

void UIMine::OreMined(const SharedTile&, const SharedOre& ore) {
    // The place is taken now, so the ore appears where it was mined even if it has dropped in the
    // model since; the queued OreMoved then lets it fall.
    AddAnimation({.Action = [this, ore, x = ore->X, line = ore->Y] { OreCreate(ore, x, line); }});
}

void UIMine::OreGathered(const SharedOre& ore) {
    AddAnimation({.Function = [this, ore] { return GatherAnim(ore); }});
    // All flies into the cart, and the display's coins would keep their old number until the next change.
    const DropAnimator* drops = DropAnimator::Instance();
    if (ResourceIndicator* coins = drops ? drops->GetIndicator(Item::CoinID()) : nullptr)
        coins->SetValue(PlayerItems::Current()->ItemCount(Item::CoinID()), true);
}

void UIMine::OreMoved(const SharedOre& ore, int lineFrom) {
    // Waits until the lines and the stop of the descent have played. Further moves of an ore that
    // is still queued are dropped: the first start is kept and the end is read from the ore at its
    // turn, so several moves become one fall.
    AddAnimation({.Priority = NormalPriority + 2,
                  .Function = [this, ore, lineFrom] { return OreMovedRoutine(ore, lineFrom); },
                  .Reference = ore.get()});
}

// By the lines as they are drawn: the model may have moved on by several.
void UIMine::RefreshTiles(const TileList& tiles) {
    // Tiles that lie side by side share neighbours; the set has each view refreshed once.
    std::set<UIMineTile*> views;
    for (const SharedTile& tile : tiles) {
        if (!tile) continue;
        views.insert(GetTile(*tile));
        for (Vector2Int side : EntityMine::Dir4)
            views.insert(GetTile(tile->X + side.x, tile->Y - local2global + side.y));
    }
    for (UIMineTile* view : views)
        if (view) view->RefreshBlock();
}

void UIMine::RefreshShadows(const TileList& tiles) {
    std::set<UIMineTile*> views;
    for (const SharedTile& tile : tiles) {
        views.insert(GetTile(*tile));
        // Diagonal neighbours count as well, because each corner of a shadow depends on three
        // neighbours.
        for (Vector2Int side : EntityMine::Dir8)
            views.insert(GetTile(tile->X + side.x, tile->Y - local2global + side.y));
    }
    for (UIMineTile* view : views) {
        // RefreshOre reads the target unchecked, so views without one must be left out here.
        if (!view || !view->Target()) continue;
        view->RefreshShadowMask();
        view->RefreshOre();
    }
}

// The descent

void UIMine::StartDescending() {
    constexpr float fadeIn = 0.15f;
    DustParticles->Play();
    // A descent that begins while the last one still sounds replaces its sound instead of adding a
    // second.
    if (descendSound) descendSound->Stop();
    descendSound = Sound::Play("MineDescend");
    if (descendSound) descendSound->FadeIn(fadeIn);
}

void UIMine::StopDescending() {
    constexpr float fadeOut = 0.4f;
    DustParticles->Stop();
    if (descendSound) descendSound->FadeOut(fadeOut);
    // Let go at once, so that the next StartDescending doesn't find the fading sound and cut it
    // off.
    descendSound = nullptr;
}

Routine UIMine::OnLineAddedRoutine(TileList newLine, int depth, int offset) {
    constexpr float scrollsPerSecond = 2;
    // NextLine lifts all views by one tile while the scroller starts one tile lower. The two
    // cancel out, so the picture doesn't jump before it scrolls.
    const Vector2 start = Scroller->AnchoredPosition() - Vector2(0, tileHeight);
    // Must be set before NextLine, which sorts the views by their rows.
    local2global = offset;
    const Views leaving = NextLine(newLine);
    // At 2 scrolls per second, a line takes half a second.
    for (float share = 0; share < 1; share += scrollsPerSecond * Clock::Delta()) {
        const Vector2 shake(Random::Range(-1.f, 1.f), Random::Range(-1.f, 1.f));
        Scroller->SetAnchoredPosition(Lerp(start, scrollerDefaultPosition, share) + shake);
        co_await NextFrame();
    }
    // The loop ends short of the full share and with a shake, so the exact position is set here.
    Scroller->SetAnchoredPosition(scrollerDefaultPosition);
    DepthCounter->SetText(ToText(depth));
    // The old first row is still in sight during the scroll and goes back to the pool only now.
    for (UIMineTile* view : leaving) TilePush(view);
    RemoveLostOres();
}

// Everything is one row further up; the views of the first row are handed over.
UIMine::Views UIMine::NextLine(const TileList& newLine) {
    // Copied before the rotation, which carries these views to the last row, where AddTile then
    // overwrites them.
    const Views leaving(Tiles.begin(), Tiles.begin() + GridWidth);
    // With 6 columns, the view at index 6 moves to 0: row 1 becomes row 0.
    std::ranges::rotate(Tiles, Tiles.begin() + GridWidth);
    for (const Frame* layout : {Layout.Get(), OresLayout.Get()})
        for (SceneObject* child : layout->GetObject().Children())
            child->SetLocalPosition(child->LocalPosition() + AxisUp * tileHeight);

    for (int x = 0; x < GridWidth; ++x) {
        // Comes after the shift, since new tiles are placed where they belong and must not be
        // lifted again. The line needs a tile for every column.
        AddTile(newLine[size_t(x)], x, GridHeight - 1);
        for (int row = GridHeight - 4; row <= GridHeight - 2; ++row)
            if (UIMineTile* view = GetTile(x, row)) view->RefreshBlock();
    }
    SortTiles();
    return leaving;
}

// Those for which there was no room lie around the building now, without a word from the model.
void UIMine::RemoveLostOres() {
    // Goes over a copy, as OreDestroy erases from Ores. Null views are passed on too, which
    // removes their entries.
    for (UIMineItem* view : std::vector(Ores))
        if (!view || view->Target()->Y < local2global) OreDestroy(view, true);
}

// Ores

void UIMine::OreCreate(const SharedOre& ore, int x, int line) {
    const auto* original = ore->Ore->Prefab ? ore->Ore->Prefab->GetComponent<UIMineItem>() : nullptr;
    // Such an ore gets no view; the routines for gathering and falling find none later and end at
    // once.
    if (!original) return;
    UIMineItem& view = Instantiate(*original, &EffectsLayout());
    view.GetObject().SetLocalPosition(GetGridPosition(x, line));
    view.Init(ore);
    Ores.push_back(&view);
    AudioController::Play("PickOre");
}

// Without the flag the view is only forgotten and must end itself, as a gathered one does after
// its flight.
void UIMine::OreDestroy(UIMineItem* view, bool destroy) {
    std::erase(Ores, view);
    if (view && destroy) Destroy(&view->GetObject());
}

UIMineItem* UIMine::OreFind(const SharedOre& ore) const {
    for (UIMineItem* view : Ores | std::views::reverse)
        if (view && view->Target() == ore) return view;
    return nullptr;
}

// Where several lie in one place, the one added last is found first.
UIMine::SharedOre UIMine::OreFind(int x, int line) const {
    if (target)
        for (const SharedOre& ore : target->Ores | std::views::reverse)
            if (ore->X == x && ore->Y == line) return ore;
    return nullptr;
}

// The queue doesn't wait for the flight.
Routine UIMine::GatherAnim(SharedOre ore) {
    constexpr float untilNext = 0.1f;
    UIMineItem* view = OreFind(ore);
    if (!view) co_return;
    // Forgotten before it flies, so that neither RemoveLostOres nor a later search touches it on
    // its way.
    OreDestroy(view, false);
    view->PlayGather(*Box);
    co_await Seconds(untilNext);
}

Routine UIMine::OreMovedRoutine(SharedOre ore, int lineFrom) {
    constexpr float leastSeconds = 0.3f, secondsPerLine = 0.3f;
    UIMineItem* view = OreFind(ore);
    if (!view) co_return;
    // A fall of 3 lines takes 0.3 + 3 * 0.3 = 1.2 seconds.
    const float seconds = leastSeconds + secondsPerLine * float(std::abs(ore->Y - lineFrom));
    // The queue waits for the landing, unlike for the flight of a collected ore.
    co_await view->Move(GetGridPosition(ore->X, lineFrom), GetGridPosition(ore->X, ore->Y), seconds);
}
