#pragma once

#include "engine/scene/Component.h"

// Stands in for the owner of a GIF player that is shown alone: it gives the player on its object a file to play.
class PreviewGif : public Component {
    OBJECT(PreviewGif, Component)
public:
    void OnStart() override;

private:
    std::string file;  // below data/
};
