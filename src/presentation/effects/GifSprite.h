#pragma once

#include "engine/draw/Gif.h"
#include "engine/object/Task.h"
#include "engine/scene/Component.h"

namespace Engine {
class RawImage;
}

// Plays an animated picture on a raw image, by the real time. Only Stop ends that: it goes on while it is hidden.
class GifSprite : public Component {
    OBJECT(GifSprite, Component)
public:
    Gif::Frames Textures;
    Ref<RawImage> image;
    bool loop = true;  // without it, each Play advances by one frame

    // Begins with the frame after the one that was shown last; a fresh player counts the first as shown.
    void Play();
    // The frame that is shown stays.
    void Stop() { playing = false; }
    bool Playing() const { return playing; }

private:
    static Task<> Run(Ref<GifSprite> player);
    // Gives its delay; none when there are no frames.
    std::optional<float> ShowNext();

    size_t currentTextureIndex = 0;
    bool playing = false;
    Task<> playback;
};
