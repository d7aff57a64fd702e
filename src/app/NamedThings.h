#pragma once

#include "engine/scene/SceneObject.h"

class EntityBase;

// Finds what scripts and tests call by name. Of several with one name, "field:3" is the third, and "field" the first.
namespace NamedThings {

// What is shown under that name, or at a path of which steps may be left out: "Shop/close". A tile or a row of the
// shop also goes by the kind that it shows: "Produce/wheat". Null when there is none.
SceneObject* Widget(std::string_view path);
// By its kind, on the farm that is shown. A construction site goes by what it builds.
EntityBase* Entity(std::string_view name);
// An entity's place, or "@X,Z".
std::optional<Vector3> OnGround(std::string_view name);
// Any of these, in pixels; an entity comes before a widget of the same name. Nothing for what is beyond the screen,
// or wholly behind a passer-by.
std::optional<Vector2> OnScreen(std::string_view name);
// A citizen or his bubble would take a tap at that pixel which is meant for the entity.
bool IsBehindPasserBy(const EntityBase& entity, Vector2 point);

}
