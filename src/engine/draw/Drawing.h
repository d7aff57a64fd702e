#pragma once

// Paints what the cameras see into the window.
namespace Engine::Drawing {

struct Statistics {
    int drawCalls = 0;
    int triangles = 0;
    int rebuiltCameras = 0;
};

// From now on in every frame that draws.
void Install();
const Statistics& LastFrame();

}
