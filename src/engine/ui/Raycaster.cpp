/*
 * Keeps the list of running raycasters: each enters itself when enabled and leaves it when
 * disabled.
 */
#include "engine/ui/Raycaster.h"

#include "engine/object/Fields.h"

namespace Engine {

FIELDS(Raycaster)

static std::vector<Raycaster*> raycasters;

const std::vector<Raycaster*>& Raycaster::All() { return raycasters; }
void Raycaster::OnEnable() { raycasters.push_back(this); }
void Raycaster::OnDisable() { std::erase(raycasters, this); }

}
