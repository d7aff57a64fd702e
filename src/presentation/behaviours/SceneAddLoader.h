#pragma once

#include "engine/scene/Component.h"

// Loads further scenes beside its own, those that aren't there yet.
class SceneAddLoader : public Component {
    OBJECT(SceneAddLoader, Component)
public:
    struct LoadInfo {
        RECORD(LoadInfo)
        std::string Name;
        bool IsAsync = false;  // over the next frames, so that its own scene needn't wait
    };

    void OnWake() override;

private:
    Routine LoadLater();

    std::vector<LoadInfo> Scenes;
};
