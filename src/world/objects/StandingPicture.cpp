#include "world/objects/StandingPicture.h"

#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"
#include "engine/scene/BoxCollider.h"
#include "state/entities/EntityData.h"

FIELDS(StandingPicture, body, picture, shadow, shadowSize, footAdvance)

// Of a picture's width, without its clear edges.
static constexpr float SolidShare = 0.85f;
// Of the foot's advance: most of a building's shadow lies behind its front wall.
static constexpr float ShadowAdvance = 0.35f;

void StandingPicture::InitEarly(EntityBase*, EntityData& kind) {
    Vector3 size = kind.Size();
    Vector3 foot = Vector3(-1, 0, -1) * (footAdvance * std::max(0.f, std::min(size.x, size.z) - 1));
    body->SetLocalPosition(foot);
    if (shadow) shadow->GetObject().SetLocalPosition(foot * ShadowAdvance);
}

void StandingPicture::OnWake() {
    if (!picture || !picture->GetSprite()) return;
    Vector2 size = picture->Size() * Vector2(glm::abs(picture->GetObject().LocalScale() * body->LocalScale()));
    if (shadow) shadow->SetSize(shadowSize * size.x);
    FitCollider(size.x * SolidShare, size.y * (1 - picture->GetSprite()->Pivot().y));
}

// The camera sees the box along its diagonal, and from above: its lid reaches as much over the picture in the middle
// as it falls short at the sides.
void StandingPicture::FitCollider(float width, float height) {
    auto* box = GetComponent<BoxCollider>();
    if (!box) return;
    float side = width / std::numbers::sqrt2_v<float>;
    box->size = {side, height, side};
    box->center = body->LocalPosition() + AxisUp * (height / 2);
}
