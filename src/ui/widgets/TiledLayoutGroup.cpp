/*
 * Lays out a row in two steps: Measure adds up the members' wishes, and Arrange shares out the
 * actual width. FitTiles rounds the spare width to whole tiles, and ArrangeWidths turns the result
 * into a place and length for each member. The width has to be measured before it is arranged, as
 * ArrangeWidths reads the reported total.
 */
#include "ui/widgets/TiledLayoutGroup.h"

#include "engine/object/Fields.h"
#include "engine/ui/Layout.h"

FIELDS(TiledLayoutGroup, TileSize, TotalSizeOffset, Rounding)

void TiledLayoutGroup::Measure(Axis axis) {
    LayoutGroup::Measure(axis);
    LayoutSize total;
    for (const Frame* member : Members()) {
        if (axis == AxisX) {
            const LayoutSize wish = Layout::Wish(*member, axis);
            total = {total.min + wish.min, total.preferred + wish.preferred, total.flexible + wish.flexible};
        } else {
            // Members keep their heights, so the row needs just that of the tallest.
            total.min = total.preferred = std::max(total.min, member->Size().y);
        }
    }
    const float padding = Padding().Sum()[axis];
    Report(axis, {total.min + padding, total.preferred + padding, total.flexible});
}

void TiledLayoutGroup::Arrange(Axis axis) {
    if (axis == AxisX) return ArrangeWidths();
    for (Frame* member : Members()) member->SetLaidOutInset(axis, StartOffset(axis, member->Size().y));
}

float TiledLayoutGroup::WholeTiles(float tiles) const {
    if (Rounding == PreferedRounding::Floor) return std::floor(tiles);
    return Rounding == PreferedRounding::Ceil ? std::ceil(tiles) : float(RoundTo(tiles));
}

// With a width of 500, a preferred 400, no padding or offset and tiles of 45, the spare 100 rounds
// to 90. The factor is then 410 / 400 = 1.025 and the correction -10. Ceil would give 135 and a
// factor of 0.9125.
TiledLayoutGroup::Tiling TiledLayoutGroup::FitTiles(float width, float preferred) const {
    const float spare = width - preferred, padding = Padding().Sum().x;
    const float snapped = TileSize > 0 ? WholeTiles(spare / TileSize) * TileSize : spare;
    const float freeSpace = std::max(0.f, TotalSizeOffset + snapped);
    // The padding can't stretch, so it is taken out of both widths; with nothing but padding the
    // division would have no meaning.
    const float factor = preferred > padding ? (width - freeSpace - padding) / (preferred - padding) : 1;
    // Without free space the factor doesn't go below 1, because the blend toward the minimum
    // widths already does the squeezing.
    return {freeSpace, freeSpace > 0 ? factor : std::max(factor, 1.f), std::max(0.f, snapped) - spare};
}

void TiledLayoutGroup::ArrangeWidths() {
    const LayoutSize total = *ContentSize(AxisX);
    const float width = GetFrame().Size().x;
    const Tiling tiling = FitTiles(width, total.preferred);
    const bool hasSpare = width > total.preferred;
    // A width of 350 between a minimum of 300 and a preferred 400 gives 0.5. Equal totals would
    // divide by zero.
    const float towardPreferred =
        total.min == total.preferred ? 0 : (width - total.min) / (total.preferred - total.min);
    const float perFlexible = hasSpare && total.flexible > 0 ? tiling.freeSpace / total.flexible : 0;

    // Spare width that no child can take moves the whole row by the alignment. Otherwise only the
    // rounding shifts it: a correction of -10 at an alignment of 0.5 starts it 5 further in.
    float x = hasSpare && total.flexible == 0 ? StartOffset(AxisX, total.preferred - Padding().Sum().x)
                                              : Padding().left - Alignment(AxisX) * tiling.correction;
    for (Frame* member : Members()) {
        const LayoutSize wish = Layout::Wish(*member, AxisX);
        const float length =
            Lerp(wish.min, wish.preferred * tiling.factor, towardPreferred) + perFlexible * wish.flexible;
        Place(*member, AxisX, x, length);
        x += length;
    }
}
