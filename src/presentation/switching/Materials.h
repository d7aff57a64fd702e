#pragma once

#include "core/SpriteMode.h"
#include "engine/scene/Component.h"

namespace Engine {
class Material;
}

// clang-format off
enum class MaterialType : uint8_t {
    Noone, Grayscale, GrayscalePost, Additive, Sprite, SpriteDefault, UINormal, UIAdditive, UIPostDraw,
    UIPostDrawAdditive, Ice, UINormalMasked, UIPostMasked, Premultiplied, UISilhuette
};
// clang-format on
ENUM(MaterialType, Noone, Grayscale, GrayscalePost, Additive, Sprite, SpriteDefault, UINormal, UIAdditive, UIPostDraw,
     UIPostDrawAdditive, Ice, UINormalMasked, UIPostMasked, Premultiplied, UISilhuette)

// The shared materials by kind, and for each its lit and its grey counterpart. In a scene without a table the one of
// the template "services/Materials" serves.
class Materials : public Component {
    OBJECT(Materials, Component)
public:
    struct SwapList {
        RECORD(SwapList)
        std::vector<Ref<Material>> Materials;  // by SpriteMode

        Material* In(SpriteMode mode) const;
    };

    // Null for a kind that the table lacks.
    static Material* Get(MaterialType type);

    // The counterpart in the first list that holds the material: in any mode, or in the one named. Without such a list
    // the material itself.
    static Material* Swap(Material* current, SpriteMode mode);
    static Material* Swap(Material* current, SpriteMode currentMode, SpriteMode targetMode);
    // The key's list is remembered until it is back to normal, so it finds its own material again where lists share
    // one.
    static Material* Swap(const Object& key, Material* current, SpriteMode mode);
    static Material* Swap(const Object& key, Material* current, SpriteMode currentMode, SpriteMode targetMode);

    void OnLoaded() override;
    void OnWake() override { instance = this; }

private:
    static const Materials* Table();
    static std::span<const SwapList> Swaps();
    static const SwapList* FindList(const Material* material, SpriteMode mode);

    static inline Ref<Materials> instance;
    static inline std::map<uint64_t, SwapList> currentModes;

    std::vector<Ref<Material>> list;  // by MaterialType
    std::vector<SwapList> swaps;
};
