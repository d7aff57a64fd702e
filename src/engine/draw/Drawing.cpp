/*
 * Paints a frame by asking each camera's picture whether it changed, uploading the triangles of
 * those that did, and then drawing the stored runs of every camera in list order. The map kept,
 * keyed by camera id, carries buffers and runs over from frame to frame, so an unchanged camera
 * costs no upload. Look has to run for a camera before Paint reads its entry. Everything bound to
 * the graphics context sits in one Painter, made in the first frame that finds a window and
 * dropped when the window closes.
 */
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

// Without a rectangle clipping is off. One that lies wholly beyond an edge has both corners
// clamped to that edge, so its size is 0 and nothing shows. On a screen 800 wide, x from 790.4 to
// 900 becomes 790 to 800, a width of 10.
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
    // Half of what the card allows beyond the screen goes to each side. With a width of 1000 and a
    // limit of 4096 that is 1548, cut to 1024, so the viewport is 3048 wide.
    Vector2Int margin = glm::clamp((largest - screen) / 2, 0, wantedMargin), wide = screen + 2 * margin;
    glViewport(-margin.x, -margin.y, wide.x, wide.y);
    // Shrinks the picture by as much as the viewport grew: with 1000 of 3048, clip x = 1 becomes
    // 0.328, which lands on pixel 2024 of the viewport, and that is the screen's right edge at
    // 1000.
    return glm::scale(Matrix(1), {Vector2(screen) / Vector2(wide), 1});
}

// All that lives as long as the window's context.
class Painter {
public:
    Statistics PaintFrame() {
        statistics = {};
        toViewport = SetWideViewport();
        glEnable(GL_BLEND);
        // Expects colours already multiplied by their alpha; one with alpha 0 is simply added to
        // what lies beneath.
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);

        // A renderer may ask for the cameras too, which sorts their list.
        cameras = Camera::All();
        // Also those that only rest: what they showed may lose its place in the sheet meanwhile.
        std::erase_if(kept, [&](const auto& entry) {
            return std::ranges::find(cameras, entry.first, &Camera::Id) == cameras.end();
        });
        // First all of them, so that new pictures come before anything is drawn: one that came to a texture in use
        // would have to wait for the card.
        for (const Camera* camera : cameras) Look(*camera);
        // A first camera with a background clears the window itself in Paint, so this is only for
        // when there is none.
        if (cameras.empty() || !cameras.front()->background) Clear(Color::Black);
        for (const Camera* camera : cameras) Paint(*camera);
        Sheet::Get().EndFrame();
        return statistics;
    }

private:
    // Triangles of a call whose pictures the card has in one texture.
    struct Run {
        // The indices count from the start of the camera's whole geometry, not of the call.
        uint32_t call, firstIndex, indexCount;
        int page;
    };
    struct Kept {
        CameraPicture picture;
        GeometryBuffer buffer;
        std::vector<Run> runs;
    };

    // The first sight of a camera makes its entry here.
    void Look(const Camera& camera) {
        Kept& view = kept[camera.Id()];
        if (!view.picture.Update(camera)) return;
        Upload(view);
        ++statistics.rebuiltCameras;
    }

    void Paint(const Camera& camera) {
        const Kept& view = kept[camera.Id()];
        if (camera.background) Clear(*camera.background);
        for (const Run& run : view.runs) Paint(view, run);
        // Clearing obeys the clip too, so one left on would confine the next camera's background,
        // or the next frame's.
        ClipTo({});
    }

    // Rebuilds the runs from the new batch. Levels are begun before the loop, chosen call by call,
    // and read once all calls are through, just before the upload.
    void Upload(Kept& view) {
        const Batch& batch = view.picture.GetBatch();
        levels.Begin(batch.GetGeometry(), view.picture.WorldToClip(), Screen::Size());
        view.runs.clear();
        for (uint32_t i = 0; i < batch.Calls().size(); ++i) {
            const Batch::Call& call = batch.Calls()[i];
            view.runs.push_back({i, call.firstIndex, call.indexCount, 0});
            Texture* texture = TextureOf(call);
            if (!texture) continue;
            levels.Choose(batch.GetGeometry(), call, texture->Size());
            if (!texture->HasPages()) continue;
            const std::span indices = batch.GetGeometry().indices;
            Sheet::Get().Show(batch.GetGeometry(), indices.subspan(call.firstIndex, call.indexCount));
            SplitLast(view.runs, batch.GetGeometry(), *texture);
        }
        view.buffer.Set(batch.GetGeometry(), levels.OfVertices());
    }

    // Cuts the last run wherever the texture behind it changes. The whole part of v names the
    // page, read from a triangle's first corner, so its three corners must share one. First
    // corners with v of 0.2, 0.7 and 1.3 give pages 0, 0 and 1: runs of 6 and 3 indices, or a
    // single one of 9 if both pages lie in the same texture.
    static void SplitLast(std::vector<Run>& runs, const Geometry& geometry, Texture& texture) {
        const Run whole = runs.back();
        const Texture* part = nullptr;
        runs.pop_back();
        // No page equals the starting value and part starts null, so the first triangle opens a
        // run before its indices are counted. A call without indices loses its run.
        for (uint32_t i = whole.firstIndex, end = i + whole.indexCount, page = UINT32_MAX; i < end; i += 3) {
            const auto next = uint32_t(geometry.vertices[geometry.indices[i]].uv.y);
            if (page != next) {
                page = next;
                const Texture* former = std::exchange(part, &texture.PartOf(int(page)));
                if (part != former) runs.push_back({whole.call, i, 0, int(page)});
            }
            runs.back().indexCount += 3;
        }
    }

    // The call's own choice wins, even when it holds null, which means that nothing is drawn; then
    // the material's texture, then the shared one.
    Texture* TextureOf(const Batch::Call& call) const {
        if (call.texture) return *call.texture;
        return call.material && call.material->texture ? call.material->texture.Get() : white.Get();
    }

    // The material is read at each drawing, not at the upload, so a new colour or shader shows
    // without the camera being rebuilt.
    void Paint(const Kept& view, const Run& run) {
        const Batch::Call& call = view.picture.GetBatch().Calls()[run.call];
        const Material& material = call.material ? *call.material : Material::Default();
        Texture* texture = TextureOf(call);
        if (!texture) return;
        Texture& part = texture->PartOf(run.page);
        part.Bind();
        ProgramOf(material.shader)
            .Use(toViewport * view.picture.WorldToClip(), material.color, call.glow.ToColor(), part.PageStretch());
        ClipTo(call.clip);
        statistics.drawCalls += view.buffer.Draw(run.firstIndex, run.indexCount);
        statistics.triangles += int(run.indexCount / 3);
    }

    // A program is made when its shader is first drawn with, and stays as long as the painter.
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
// Lies outside the painter, so the numbers can still be read after the window has closed.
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
