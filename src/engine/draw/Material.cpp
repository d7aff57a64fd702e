/*
 * Finds materials by name and keeps one plain material for each shader, made when first asked for.
 */
#include "engine/draw/Material.h"

#include "engine/draw/Texture.h"
#include "engine/object/Assets.h"
#include "engine/object/Fields.h"

namespace Engine {

FIELDS(Material, shader, color, texture)

Material& Material::Of(Shader shader) {
    static Ref<Material> plain[ShaderCount];
    Ref<Material>& material = plain[size_t(shader)];
    if (!material) material = &Assets::Keep(Make<Material>(shader));
    return *material;
}

Material* Material::FindAsset(std::string_view name) {
    // Shader names go first, so a material file of the same name is never loaded.
    for (const EnumName& shader : NamesOfEnum(Shader{}))
        if (shader.name == name) return &Of(Shader(shader.value));
    return Assets::Load<Material>("materials", name);
}

}
