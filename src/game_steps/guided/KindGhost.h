#pragma once

namespace Engine {
class SceneObject;
}
class EntityData;

// What an entity of that kind would look like, half there. It is only a picture: it takes no cells and no taps.
namespace KindGhost {

SceneObject* Create(EntityData& kind, SceneObject& place);

}
