#pragma once

#include "engine/draw/Material.h"

namespace Engine {

// A shader as the graphics card runs it. Each gives colours that are multiplied by their alpha, so all blend alike.
class ShaderProgram {
public:
    // Throws when the card refuses it.
    explicit ShaderProgram(Shader shader);
    ShaderProgram(const ShaderProgram&) = delete;
    ~ShaderProgram();

    void Use(const Matrix& worldToClip, Color color, Color glow, Vector2 pageStretch) const;

private:
    unsigned program;
    int worldToClipPlace, colorPlace, glowPlace, stretchPlace;
};

}
