#include "engine/draw/Drawing.h"

#include "engine/draw/Camera.h"
#include "engine/draw/CameraPicture.h"
#include "engine/draw/DetailLevels.h"
#include "engine/draw/GeometryBuffer.h"
#include "engine/draw/ShaderProgram.h"
#include "engine/draw/Sheet.h"
#include "engine/draw/Texture.h"
#include "engine/scene/FrameLoop.h"
#include "engine/system/AppWindow.h"
#include "engine/system/Screen.h"

#include <GLES3/gl3.h>

namespace Engine::Drawing {

namespace {

void Clear(Color color) {
    glClearColor(color.r, color.g, color.b, 1);
    glClear(GL_COLOR_BUFFER_BIT);
}

void ClipTo(const std::optional<Rect>& pixels) {
    if (!pixels) return glDisable(GL_SCISSOR_TEST);
    auto onScreen = [](Vector2 point) {
        return glm::clamp(Vector2Int(RoundTo(point.x), RoundTo(point.y)), Vector2Int(0), Screen::Size());
    };
    Vector2Int min = onScreen(pixels->Min()), size = glm::max(onScreen(pixels->Max()) - min, 0);
    glEnable(GL_SCISSOR_TEST);
    glScissor(min.x, min.y, size.x, size.y);
}

// The viewport reaches beyond the screen, so that what lies across an edge isn't cut into triangles, which are
// slower to fill. Gives what puts a camera's picture onto the screen's part of it.
Matrix SetWideViewport() {
    constexpr int wantedMargin = 1024;
    Vector2Int screen = Screen::Size(), largest;
    glGetIntegerv(GL_MAX_VIEWPORT_DIMS, &largest.x);
    Vector2Int margin = glm::clamp((largest - screen) / 2, 0, wantedMargin), wide = screen + 2 * margin;
    glViewport(-margin.x, -margin.y, wide.x, wide.y);
    return glm::scale(Matrix(1), {Vector2(screen) / Vector2(wide), 1});
}

// All that lives as long as the window's context.
class Painter {
public:
    Statistics PaintFrame() {
        statistics = {};
        std::erase_if(kept, [](const auto& entry) { return !Ref<Camera>::FromId(entry.first); });
        toViewport = SetWideViewport();
        glEnable(GL_BLEND);
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);

        // A renderer may ask for the cameras too, which sorts their list.
        cameras = Camera::All();
        if (cameras.empty() || !cameras.front()->background) Clear(Color::Black);
        for (const Camera* camera : cameras) Paint(*camera);
        uint64_t pages = 0;
        for (const auto& [camera, view] : kept) pages |= view.pages;
        if (pages) Sheet::Get().Keep(pages);
        return statistics;
    }

private:
    struct Kept {
        CameraPicture picture;
        GeometryBuffer buffer;
        uint64_t pages = 0;  // of the sheet
    };

    void Paint(const Camera& camera) {
        Kept& view = kept[camera.Id()];
        if (view.picture.Update(camera)) {
            Upload(view);
            ++statistics.rebuiltCameras;
        }
        if (camera.background) Clear(*camera.background);
        for (const Batch::Call& call : view.picture.GetBatch().Calls()) Paint(view, call);
        ClipTo({});
    }

    void Upload(Kept& view) {
        const Batch& batch = view.picture.GetBatch();
        levels.Begin(batch.GetGeometry(), view.picture.WorldToClip(), Screen::Size());
        view.pages = 0;
        for (const Batch::Call& call : batch.Calls()) {
            Texture* texture = TextureOf(call);
            if (!texture) continue;
            levels.Choose(batch.GetGeometry(), call, texture->Size());
            if (!texture->HasPages()) continue;
            const std::span indices = batch.GetGeometry().indices;
            view.pages |= Sheet::Get().Show(batch.GetGeometry(), indices.subspan(call.firstIndex, call.indexCount));
        }
        view.buffer.Set(batch.GetGeometry(), levels.OfVertices());
    }

    Texture* TextureOf(const Batch::Call& call) const {
        if (call.texture) return *call.texture;
        return call.material && call.material->texture ? call.material->texture.Get() : white.Get();
    }

    void Paint(const Kept& view, const Batch::Call& call) {
        const Material& material = call.material ? *call.material : Material::Default();
        Texture* texture = TextureOf(call);
        if (!texture) return;
        texture->Bind();
        ProgramOf(material.shader)
            .Use(toViewport * view.picture.WorldToClip(), material.color, call.glow.ToColor(),
                 texture->HasPages() ? std::span<const float>(Sheet::Get().Layers()) : std::span<const float>());
        ClipTo(call.clip);
        statistics.drawCalls += view.buffer.Draw(call.firstIndex, call.indexCount);
        statistics.triangles += int(call.indexCount / 3);
    }

    const ShaderProgram& ProgramOf(Shader shader) { return programs.try_emplace(shader, shader).first->second; }

    std::vector<Camera*> cameras;
    std::map<uint64_t, Kept> kept;  // by camera
    std::map<Shader, ShaderProgram> programs;
    Owned<Texture> white = Make<Texture>();
    DetailLevels levels;
    Matrix toViewport;
    Statistics statistics;
};

std::optional<Painter> painter;
Statistics lastFrame;

void DrawFrame() {
    if (AppWindow::Current()) lastFrame = (painter ? *painter : painter.emplace()).PaintFrame();
}

void Close() { painter.reset(); }

}

void Install() {
    FrameLoop::OnDraw.AddOnce<&DrawFrame>();
    AppWindow::OnClosing.AddOnce<&Close>();
}

const Statistics& LastFrame() { return lastFrame; }

}
