/*
 * Resolves what to tint once, on first use, and keeps it, so a graphic added to the object later
 * is not picked up.
 */
#include "presentation/tweens/TweenColor.h"

#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"
#include "engine/ui/Image.h"

FIELDS(TweenColor, from, to)
METHODS(TweenColor, SetCurrentValueToStart, SetCurrentValueToEnd)

static Object* FindTinted(const SceneObject& object) {
    // An Image on the object itself wins over the rest; one below it is taken only when the object
    // has none of the four.
    if (auto* image = object.GetComponent<Image>()) return image;
    if (auto* sprite = object.GetComponent<SpriteRenderer>()) return sprite;
    if (auto* graphic = object.GetComponent<Graphic>()) return graphic;
    if (auto* renderer = object.GetComponent<Renderer>()) return &renderer->OwnMaterial();
    return object.GetComponentBelow<Image>();
}

TweenColor& TweenColor::Begin(SceneObject& object, float duration, Color color) {
    return BeginTowards<TweenColor>(object, duration, color);
}

Painted& TweenColor::Target() {
    if (!target) target = Painted::Of(FindTinted(GetObject()));
    return *target;
}
