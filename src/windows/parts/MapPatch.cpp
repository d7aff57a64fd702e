/*
 * Grows a box around things while the camera has room for it, and has the camera reveal it.
 */
#include "windows/parts/MapPatch.h"

#include "camera/GameCamera.h"

Bounds MapPatch::Beside(Vector2 covered, std::span<const Bounds> things) {
    // The list must not be empty. The first thing is taken without asking for room.
    Bounds patch = things.front();
    for (const Bounds& thing : things.subspan(1)) {
        const Bounds larger = Bounds::Between(glm::min(patch.Min(), thing.Min()), glm::max(patch.Max(), thing.Max()));
        // The first that doesn't fit ends the search; later ones aren't tried, even if they would.
        if (!GameCamera::Instance()->HasRoomBeside(larger, covered)) break;
        patch = larger;
    }
    return patch;
}

void MapPatch::Show(const Bounds& patch, Vector2 covered) {
    GameCamera::Instance()->Reveal(patch, GameCamera::RoomBeside(covered));
}
