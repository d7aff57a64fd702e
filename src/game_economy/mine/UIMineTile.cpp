/*
 * Draws one tile of the mine in layers: the block with its borders, the damage, the ore inside,
 * the shadow at the corners and a pulsing highlight. UIMine hands a view its tile by Init and
 * calls the refresh methods when the model has changed; they read the tile anew, so they can be
 * repeated in any order. The shadow parts come from a table that is built at compile time for
 * every possible mask. A click is passed to the model, and the window animates what the model then
 * tells.
 */
#include "game_economy/mine/UIMineTile.h"

#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/ui/Image.h"
#include "game_economy/mine/UIMine.h"

FIELDS(UIMineTile, Owner, Images, Damage, Ore, ShadowParts, Highlight, HighlightCenter, HighlightAvailable,
       HighlightUnavailable)

// A corner is told by the neighbours of its first side, of the corner itself and of its second side, clockwise.
static constexpr std::array<int, 256> MakeShadowPatterns() {
    // For the first corner, by which of the three are seen.
    constexpr int BasePattern[] = {7, 4, 0, 4, 6, 5, 6, 5};
    std::array<int, 256> patterns{};
    for (int mask = 0; mask < 256; ++mask) {
        // A set bit of the mask means not seen. The direction wraps around, so the last corner
        // ends at the neighbour with which the first one began.
        auto isSeen = [&](int direction) { return mask >> direction % 8 & 1 ? 0 : 1; };
        for (int corner = 0; corner < UIMineTile::Corners; ++corner) {
            const int first = 2 * corner;
            const int base = BasePattern[isSeen(first) + 2 * isSeen(first + 1) + 4 * isSeen(first + 2)];
            // Bases below 4 give the parts 0 to 3, the others 4 to 19, with four in a row for each
            // corner. For mask 0 everything is seen: index 7, base 5, and so part 5 for corner 0
            // and part 9 for corner 1.
            const int part = base < 4 ? (corner + base) % 4 : (4 * corner + base - 4) % 16 + 4;
            // The highest part is 19, so 5 bits per corner are enough; RefreshShadowMask unpacks
            // them in the same way.
            patterns[size_t(mask)] |= part << 5 * corner;
        }
    }
    return patterns;
}
constexpr std::array<int, 256> UIMineTile::Patterns = MakeShadowPatterns();

static void ShowPart(Image* image, bool isShown) {
    if (image) image->GetObject().SetActive(isShown);
}
static void ShowPart(Image* image, Sprite* sprite) {
    if (image && sprite) image->SetSprite(sprite);
    ShowPart(image, bool(sprite));
}

// ShowHighlight uses the type as an index, so the order must follow HighlightType.
void UIMineTile::OnWake() { highlightColors = {HighlightAvailable, HighlightUnavailable, HighlightCenter}; }

void UIMineTile::Init(const EntityMine::SharedTile& tile) {
    target = tile;
    // A view from the pool may still pulse for its former tile.
    HideHightlight(true);
    RefreshShadowMask();
    RefreshBlock();
}

void UIMineTile::RefreshBlock() {
    if (!target) return;
    // Comes before the return for open tiles, so that the ore vanishes with its block.
    RefreshOre();
    if (target->Transparent()) {
        for (Image* image : Images) ShowPart(image, false);
        return ShowPart(Damage, false);
    }
    RefreshMask();
    const int hits = target->Block->HP - target->HP;
    // The reference keeps a temporary list alive, which is empty for a tile without an owner. With
    // 3 frames, 1 lost HP shows the first, and 5 are capped to the third.
    const auto& frames = target->Owner ? target->Owner->Settings().DamageFrames : std::vector<Ref<Sprite>>();
    if (hits <= 0 || frames.empty()) ShowPart(Damage, false);
    else ShowPart(Damage, frames[size_t(std::min(hits, int(frames.size())) - 1)].Get());
}

void UIMineTile::RefreshMask() {
    const std::vector<Ref<Sprite>>& sprites = target->Block->Images;
    for (size_t i = 0; i < Images.size(); ++i) {
        // The first image is the block itself and is never joined; bit 0 of the mask hides the
        // second one, bit 1 the third.
        const bool isJoined = i > 0 && target->Mask >> (i - 1) & 1;
        ShowPart(Images[i], i < sprites.size() && !isJoined ? sprites[i].Get() : nullptr);
    }
}

void UIMineTile::RefreshOre() {
    const bool isSeen = target->Ore && !target->Transparent() && target->IsVisible;
    ShowPart(Ore, isSeen ? target->Ore->Image.Get() : nullptr);
}

void UIMineTile::RefreshShadowMask() {
    if (!target) return;
    const int pattern = Patterns[size_t(target->ShadowMask)];
    // A visible tile has no shadow, so all its parts are hidden.
    for (size_t corner = 0; corner < ShadowParts.size(); ++corner)
        ShowPart(ShadowParts[corner], target->IsVisible ? nullptr : Owner->ShadowPart(pattern >> 5 * int(corner) & 31));
}

// The highlight

void UIMineTile::ShowHighlight(HighlightType type) {
    StartRoutine(highlightRoutine, Pulse(highlightColors[size_t(type)]));
}

void UIMineTile::HideHightlight(bool instant) {
    if (!instant) return StartRoutine(highlightRoutine, Fade());
    highlightRoutine.Stop();
    Highlight->SetAlpha(0);
    Highlight->GetObject().SetActive(false);
}

static constexpr float fadesPerSecond = 8;

Routine UIMineTile::Pulse(Color full) {
    const Color dim = full.WithAlpha(full.a / 2);
    // A highlight that is still fading out keeps its colour, and the new pulse starts from there
    // without a flash.
    if (!Highlight->GetObject().IsActive()) {
        Highlight->SetColor(full.WithAlpha(0));
        Highlight->GetObject().SetActive(true);
    }
    co_await FadeTo(full);
    // Runs until the routine is stopped or another takes its handle. The colour swings between
    // full and half alpha, about once in 1.6 seconds.
    for (float time = 0;; time += 2 * Clock::Delta()) {
        Highlight->SetColor(Lerp(full, dim, std::abs(std::sin(time))));
        co_await NextFrame();
    }
}

Routine UIMineTile::FadeTo(Color wanted) {
    const Color start = Highlight->GetColor();
    for (float share = 0; share < 1; co_await NextFrame()) {
        share = std::min(1.f, share + fadesPerSecond * Clock::Delta());
        Highlight->SetColor(Lerp(start, wanted, share));
    }
}

Routine UIMineTile::Fade() {
    co_await FadeTo(Highlight->GetColor().WithAlpha(0));
    // Tells the next Pulse to begin from transparent.
    Highlight->GetObject().SetActive(false);
}

// Touches

void UIMineTile::OnPointerLeave(PointerEvent&) {
    // Another tile may have become the current one already; it must stay so.
    if (CurrentTile == this) CurrentTile = nullptr;
}

void UIMineTile::OnPointerClick(PointerEvent&) {
    if (!target || !Owner->IsInteractable() || !Owner->Target()) return;
    // Holds its own pointer to the ore, which stays valid even if gathering takes it off the
    // mine's list.
    if (const EntityMine::SharedOre ore = Owner->OreFind(target->X, target->Y)) Owner->Target()->GatherOre(ore);
}
