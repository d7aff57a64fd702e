/*
 * Builds a program for a Shader from two shared sources by filling in small expressions, and sets
 * its uniforms for drawing. The vertex stage works out a tint with its alpha multiplied in; the
 * fragment stage multiplies it with what PaintOf() makes of the texel. Those expressions take
 * texels whose colours are already multiplied by their alpha.
 */
#include "engine/draw/ShaderProgram.h"

#include "engine/system/Strings.h"

#include <GLES3/gl3.h>

namespace Engine {

// Nothing is passed on "flat": a software rasteriser would then fill no quad as a rectangle.
static constexpr std::string_view vertexSource = R"(#version 300 es
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 color;
layout(location = 3) in float level;
uniform mat4 worldToClip;
uniform vec4 materialColor;
uniform vec2 pageStretch;
out vec4 place;
out vec4 tint;
void main() {
    gl_Position = worldToClip * vec4(position, 1.0);
    float page = pageStretch.y > 0.0 ? floor(uv.y) : 0.0;
    place = vec4(pageStretch.y > 0.0 ? vec2(uv.x, uv.y - page) * pageStretch : uv, page, level);
    tint = {1} * materialColor;
    tint.rgb *= {0};
})";

static constexpr std::string_view fragmentSource = R"(#version 300 es
precision highp float;
uniform mediump sampler2DArray pictures;
uniform vec3 glow;
in vec4 place;
in vec4 tint;
out vec4 result;
void main() {
    vec4 texel = textureLod(pictures, place.xyz, place.w);
    float light = dot(texel.rgb, vec3(0.3, 0.59, 0.11));
    result = tint * {0};
})";

static std::string_view PaintOf(Shader shader) {
    switch (shader) {
    case Shader::Additive: return "vec4(texel.rgb, 0.0)";
    case Shader::Grey: return "vec4(vec3(light), texel.a)";
    case Shader::Ice:
        return "vec4(mix(vec3(0.2, 0.62, 1.0) * texel.a + vec3(0.7, 0.38, 0.1) * light, texel.rgb, 0.2), texel.a)";
    case Shader::Silhouette: return "texel.a";
    // Below half the alpha nothing shows; from there on the division makes the texel opaque, so
    // (0.4, 0.2, 0, 0.8) becomes (0.5, 0.25, 0, 1). The test also keeps the division from zero.
    case Shader::Masked: return "(texel.a < 0.5 ? vec4(0.0) : texel / texel.a)";
    case Shader::Lit: return "vec4(texel.rgb + glow * texel.a, texel.a)";
    default: return "texel";
    }
}

// Panels and letters have their colours in their vertices, and must turn grey too.
static std::string_view VertexColorOf(Shader shader) {
    return shader == Shader::Grey ? "vec4(vec3(dot(color.rgb, vec3(0.3, 0.59, 0.11))), color.a)" : "color";
}

static void Attach(GLuint program, GLenum stage, const std::string& source) {
    GLuint shader = glCreateShader(stage);
    const char* text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    glAttachShader(program, shader);
    // This just marks the shader, which lives on while it is attached. A failed compilation shows
    // up when the program is linked.
    glDeleteShader(shader);
}

ShaderProgram::ShaderProgram(Shader shader) : program(glCreateProgram()) {
    // Premultiplied vertex colours already contain their own alpha, so just the material's is
    // multiplied in; otherwise tint.a brings in both.
    Attach(program, GL_VERTEX_SHADER,
           Format(vertexSource, shader == Shader::Premultiplied ? "materialColor.a" : "tint.a", VertexColorOf(shader)));
    Attach(program, GL_FRAGMENT_SHADER, Format(fragmentSource, PaintOf(shader)));
    glLinkProgram(program);
    if (GLint linked = 0; glGetProgramiv(program, GL_LINK_STATUS, &linked), !linked) {
        char reason[512] = "";
        glGetProgramInfoLog(program, sizeof reason, nullptr, reason);
        // The destructor doesn't run when the constructor throws.
        glDeleteProgram(program);
        throw std::runtime_error(Format("The shader {0} can't be built: {1}", shader, reason));
    }
    worldToClipPlace = glGetUniformLocation(program, "worldToClip");
    colorPlace = glGetUniformLocation(program, "materialColor");
    glowPlace = glGetUniformLocation(program, "glow");
    stretchPlace = glGetUniformLocation(program, "pageStretch");
}

ShaderProgram::~ShaderProgram() { glDeleteProgram(program); }

// With pageStretch.y above 0, the whole part of uv.y picks the page and the fraction the place in
// it: 2.25 is page 2 at 0.25, which is then stretched. Otherwise uv is used as it is, on page 0.
void ShaderProgram::Use(const Matrix& worldToClip, Color color, Color glow, Vector2 pageStretch) const {
    glUseProgram(program);
    glUniformMatrix4fv(worldToClipPlace, 1, GL_FALSE, &worldToClip[0].x);
    glUniform4f(colorPlace, color.r, color.g, color.b, color.a);
    // Where the linked program doesn't use glow its place can be -1, which OpenGL ignores.
    glUniform3f(glowPlace, glow.r, glow.g, glow.b);
    glUniform2f(stretchPlace, pageStretch.x, pageStretch.y);
}

}
