/*
 * Divides the area into squares of the spacing's side when the object starts and plants one sprite
 * at a random point in each, unless a clearing holds that point. Place, scale, sprite and tint are
 * all drawn from one generator, so the order of the draws decides the whole picture.
 */
#include "world/scenery/Scatter.h"

#include "engine/draw/Particle.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"
#include "presentation/behaviours/Billboard.h"

FIELDS(Scatter, area, clearings, spacing, sprites, sizes, tints, sortingLayer, sortingOrder, seed)

// Of a square's side: no picture comes nearer to its edge, so that no two stand on one spot.
static constexpr float Margin = 0.15f;

void Scatter::OnStart() {
    if (sprites.empty() || spacing <= 0) return;
    ParticleRandom random(seed);
    Vector2Int squares(area.Size() / spacing);
    for (int row = 0; row < squares.y; ++row)
        for (int column = 0; column < squares.x; ++column) {
            // With a margin of 0.15, neighbours stay at least 0.3 of a square apart: 0.85 in one,
            // 1.15 from there in the next.
            Vector2 inSquare{random.Between(Margin, 1 - Margin), random.Between(Margin, 1 - Margin)};
            Vector2 point = area.Min() + (Vector2(column, row) + inSquare) * spacing;
            // A cleared point costs only its two draws, so changing a clearing also changes the
            // plants that come after it.
            if (!IsCleared(point)) Plant(point, random);
        }
}

bool Scatter::IsCleared(Vector2 point) const {
    return std::ranges::any_of(clearings, [&](const Rect& clearing) { return clearing.Contains(point); });
}

void Scatter::Plant(Vector2 point, ParticleRandom& random) {
    SceneObject& plant = SceneObject::Create("plant", &GetObject());
    plant.SetLocalPosition({point.x, 0, point.y});
    plant.SetLocalScale(Vector3(random.Between(sizes.x, sizes.y)));
    Billboard::ApplyBillboardRotation(plant, nullptr, {});
    auto& picture = plant.AddComponent<SpriteRenderer>();
    picture.SetSprite(sprites[random.Below(sprites.size())]);
    if (!tints.empty()) picture.SetColor(tints[random.Below(tints.size())]);
    picture.SetSortingLayer(sortingLayer);
    picture.SetSortingOrder(sortingOrder);
}
