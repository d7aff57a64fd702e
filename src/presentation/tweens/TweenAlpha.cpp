/*
 * Looks up one colour target on first use, keeps it for the tween's life, and changes only its
 * alpha from then on.
 */
#include "presentation/tweens/TweenAlpha.h"

#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"
#include "engine/ui/Group.h"

FIELDS(TweenAlpha, from, to)

static Object* FindFaded(const SceneObject& object) {
    if (auto* group = object.GetComponent<Group>()) return group;
    if (auto* sprite = object.GetComponent<SpriteRenderer>()) return sprite;
    if (auto* renderer = object.GetComponent<Renderer>()) return &renderer->OwnMaterial();
    return object.GetComponentBelow<Group>();
}

TweenAlpha& TweenAlpha::Begin(SceneObject& object, float duration, float alpha) {
    return BeginTowards<TweenAlpha>(object, duration, alpha);
}

void TweenAlpha::SetValue(float value) {
    // The whole colour is read back for each step, so changes others make to its tint survive the
    // fade; a target that reports no colour is left alone.
    if (auto color = Target().GetColor()) target->SetColor(color->WithAlpha(value));
}

const Painted& TweenAlpha::Target() {
    if (!target) target = Painted::Of(FindFaded(GetObject()));
    return *target;
}
