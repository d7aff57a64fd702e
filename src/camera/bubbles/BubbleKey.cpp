/*
 * Makes a key from an object's id and type name, or from a bubble type; a null object gives the
 * default key.
 */
#include "camera/bubbles/BubbleKey.h"

BubbleKey::BubbleKey(const Object* object) {
    if (!object) return;
    kind = Kind::Object;
    id = object->Id();
    name = object->DynamicType().name;
}

BubbleKey::BubbleKey(const BubbleType& type) : kind(Kind::Type), name(ToText(type)) {}
