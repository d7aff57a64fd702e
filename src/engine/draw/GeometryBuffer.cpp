/*
 * Holds triangles on the graphics card and draws stretches of them. The constructor records in a
 * vertex array where the attributes come from: position, uv and colour from whole vertices, the
 * detail level from a buffer of its own. Set replaces the contents, and Draw needs only to bind
 * that array again.
 */
#include "engine/draw/GeometryBuffer.h"

#include "engine/draw/Geometry.h"

#include <GLES3/gl3.h>

namespace Engine {

// The attribute takes its data from the array buffer bound at this moment, so that must be bound
// first. Bytes are normalised: 255 reaches the shader as 1.
static void Describe(GLuint attribute, GLint count, GLenum type, size_t offset, GLsizei stride = sizeof(Vertex)) {
    glEnableVertexAttribArray(attribute);
    glVertexAttribPointer(attribute, count, type, type != GL_FLOAT, stride, reinterpret_cast<void*>(offset));
}

template <class T> static void Fill(GLenum target, GLuint buffer, const std::vector<T>& values) {
    glBindBuffer(target, buffer);
    glBufferData(target, GLsizeiptr(values.size() * sizeof(T)), values.data(), GL_DYNAMIC_DRAW);
}

GeometryBuffer::GeometryBuffer() {
    glGenVertexArrays(1, &layout);
    glGenBuffers(1, &vertices);
    glGenBuffers(1, &levels);
    glGenBuffers(1, &indices);
    glBindVertexArray(layout);
    glBindBuffer(GL_ARRAY_BUFFER, vertices);
    Describe(0, 3, GL_FLOAT, offsetof(Vertex, position));
    Describe(1, 2, GL_FLOAT, offsetof(Vertex, uv));
    Describe(2, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, color));
    glBindBuffer(GL_ARRAY_BUFFER, levels);
    Describe(3, 1, GL_FLOAT, 0, sizeof(float));
}

GeometryBuffer::~GeometryBuffer() {
    glDeleteVertexArrays(1, &layout);
    glDeleteBuffers(1, &vertices);
    glDeleteBuffers(1, &levels);
    glDeleteBuffers(1, &indices);
}

// Needs one detail level for each vertex. The layout is bound first because the index buffer's
// binding is stored in it.
void GeometryBuffer::Set(const Geometry& geometry, const std::vector<float>& detailLevels) {
    glBindVertexArray(layout);
    Fill(GL_ARRAY_BUFFER, vertices, geometry.vertices);
    Fill(GL_ARRAY_BUFFER, levels, detailLevels);
    Fill(GL_ELEMENT_ARRAY_BUFFER, indices, geometry.indices);
}

int GeometryBuffer::Draw(uint32_t firstIndex, uint32_t indexCount) const {
    // A software rasteriser fills upright quads as rectangles, a third faster, but cuts longer lists inside a quad.
    constexpr uint32_t mostIndices = 170 * 6;
    glBindVertexArray(layout);
    int calls = 0;
    // 2400 indices go out as 1020, 1020 and 360, three calls; none gives no call. The pointer is
    // an offset in bytes into the index buffer.
    for (uint32_t done = 0; done < indexCount; done += mostIndices, ++calls)
        glDrawElements(GL_TRIANGLES, GLsizei(std::min(mostIndices, indexCount - done)), GL_UNSIGNED_INT,
                       reinterpret_cast<void*>((firstIndex + done) * sizeof(uint32_t)));
    return calls;
}

}
