#pragma once

#include "engine/scene/Component.h"

namespace Engine {

// Where positioned sounds are heard from; its right is the right ear's side.
class AudioListener : public Component {
    OBJECT(AudioListener, Component)
public:
    // Of those that are switched on, the first.
    static AudioListener* Current();

    void OnEnable() override;
    void OnDisable() override;
};

}
