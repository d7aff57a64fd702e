#pragma once

#include "engine/scene/SceneObject.h"

// The layers in which a finger finds colliders: a clicker before everything else, then clickables and areas.
namespace LayersManager {

inline constexpr Layer clickableLayer = Layer::Clickable, clickerLayer = Layer::Clicker, areaLayer = Layer::Area;
inline constexpr LayerMask clickable{clickableLayer}, clicker{clickerLayer}, area{areaLayer};

inline bool IsInLayerMask(const SceneObject* object, LayerMask mask) { return object && mask.Has(object->GetLayer()); }

}
