#pragma once

#include "engine/object/Type.h"
#include "engine/system/Math.h"

namespace Engine {

class Texture;

enum class Shader : uint8_t {
    Alpha,
    Additive,
    Grey,
    Premultiplied,  // vertex colours come multiplied by their alpha; with less alpha than colour they glow
    Ice,            // frozen over, pale blue
    Silhouette,     // the picture's shape in the plain colour
    Masked,         // the picture's shape cut hard at half its alpha
    Lit,            // the picture as it is, brightened by its colour in place of being tinted: black changes nothing
};
ENUM(Shader, Alpha, Additive, Grey, Premultiplied, Ice, Silhouette, Masked, Lit)
constexpr size_t ShaderCount = size_t(Shader::Lit) + 1;

// How triangles are painted. Shared, and compared by identity; a change shows on all its users at the next drawing.
// In data: a shader's name for its plain material, the name of a file of data/materials, or written in place.
class Material : public Object {
    OBJECT(Material, Object)
public:
    explicit Material(Shader shader = Shader::Alpha) : shader(shader) {}
    // The one plain material of a shader.
    static Material& Of(Shader shader);
    static Material& Default() { return Of(Shader::Alpha); }
    static Material* FindAsset(std::string_view name);

    Shader shader;
    Color color;
    Ref<Texture> texture;  // for triangles that bring none
};

}
