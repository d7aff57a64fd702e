#pragma once

#include "engine/object/Enum.h"

namespace Engine {

class DataReader;
class JsonValue;

// Tells cameras and rays which objects concern them.
enum class Layer : uint8_t { Default, UI, Clickable, Clicker, Area };
ENUM(Layer, Default, UI, Clickable, Clicker, Area)

// In data: a list of layers, or "Everything".
class LayerMask {
public:
    constexpr LayerMask() = default;
    constexpr LayerMask(std::initializer_list<Layer> layers) {
        for (Layer layer : layers) bits |= 1u << int(layer);
    }
    static constexpr LayerMask Everything() {
        LayerMask mask;
        mask.bits = ~0u;
        return mask;
    }
    constexpr bool Has(Layer layer) const { return bits >> int(layer) & 1; }
    void ReadData(const JsonValue& json, DataReader& reader);

private:
    uint32_t bits = 0;
};

}
