#pragma once

#include "engine/draw/Batch.h"
#include "engine/draw/DrawOrder.h"

namespace Engine {

class Camera;

// The batch of what one camera sees, kept while nothing in sight changes. It needs no window.
class CameraPicture {
public:
    // Whether it had to be built anew.
    bool Update(const Camera& camera);
    const Batch& GetBatch() const { return batch; }
    const Matrix& WorldToClip() const { return view.worldToClip; }

private:
    struct Sighting {
        uint64_t renderer;
        uint32_t version, placement;
        bool operator==(const Sighting&) const = default;
    };
    struct View {
        Matrix worldToClip;
        Vector2Int pixelSize;
        uint32_t groups = 0;
        bool operator==(const View&) const = default;
    };

    void Look(const Camera& camera);
    void Build(const Camera& camera);

    View view;
    std::vector<Renderer*> inSight;  // holds during Update only
    std::vector<Sighting> seen, drawn;
    DrawOrder order;
    Batch batch;
};

}
