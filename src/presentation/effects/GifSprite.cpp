/*
 * Runs a task that shows a frame, waits out its delay and then tests again whether the player is
 * there and still playing.
 */
#include "presentation/effects/GifSprite.h"

#include "engine/object/Fields.h"
#include "engine/ui/RawImage.h"

FIELDS(GifSprite, image, loop)
METHODS(GifSprite, Play, Stop)

// A playback that was stopped and still waits out its frame simply goes on.
void GifSprite::Play() {
    if (!std::exchange(playing, true) && playback.IsDone()) playback = Run(this);
}

Task<> GifSprite::Run(Ref<GifSprite> player) {
    while (player && player->playing) {
        std::optional<float> delay = player->ShowNext();
        // Without loop this ends after one frame, and without frames at once. A delay of 0.25
        // waits 250 milliseconds.
        if (delay && player->loop) co_await Milliseconds(TruncateTo(*delay * 1000));
        else player->Stop();
    }
}

std::optional<float> GifSprite::ShowNext() {
    if (!Textures || Textures->empty()) return {};
    // Also catches a list that has become shorter meanwhile.
    if (++currentTextureIndex >= Textures->size()) currentTextureIndex = 0;
    const Gif::Frame& frame = (*Textures)[currentTextureIndex];
    if (image) image->SetTexture(frame.texture);
    return frame.delay;
}
