/*
 * Holds shadows at the height they had when remembered, while their opacity, and on request their
 * size, shrink as the vehicle climbs. Remember has to run while they lie on the ground; Follow
 * works from its stored values, so repeated calls don't add up.
 */
#include "game_economy/vehicles/GroundShadows.h"

#include "engine/draw/SpriteRenderer.h"

void GroundShadows::Remember(std::span<const Ref<SpriteRenderer>> shadows) {
    known.clear();
    for (SpriteRenderer* shadow : shadows | std::views::reverse) {
        if (!shadow) continue;
        SceneObject& object = shadow->GetObject();
        known.push_back({shadow, &object, object.Position().y, object.LocalScale()});
    }
}

void GroundShadows::Follow(float height, bool shrinking) {
    constexpr float fadePerUnit = 0.25f;
    for (const Shadow& shadow : known) {
        if (!shadow.renderer) continue;
        // One unit up leaves 0.75; from four units on nothing is left.
        float left = 1 - Clamp01((height - shadow.shadowGroundY) * fadePerUnit);
        Vector3 place = shadow.shadowTran->Position();
        shadow.shadowTran->SetPosition({place.x, shadow.shadowGroundY, place.z});
        if (shrinking) shadow.shadowTran->SetLocalScale(shadow.shadowScale * left);
        shadow.renderer->SetColor(Color(1, 1, 1, left));
    }
}
