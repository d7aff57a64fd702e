/*
 * Reads a layer mask from data, where "Everything" sets all bits and a list sets one bit per
 * layer.
 */
#include "engine/scene/Layer.h"

#include "engine/object/Codec.h"

namespace Engine {

void LayerMask::ReadData(const JsonValue& json, DataReader& reader) {
    std::vector<Layer> layers;
    if (json.AsText() == "Everything") *this = Everything();
    else *this = {}, ReadInto(layers, json, reader);
    for (Layer layer : layers) bits |= LayerMask{layer}.bits;
}

}
